using System.Collections.Concurrent;
using System.Net;
using Duskline.Tests;

namespace Duskline.Framework.Tests;

/// <summary>The services beside the game's own: who was brought by which advert, and the social network.</summary>
public sealed class OutsideServiceTests
{
    /// <summary>A server on this machine that writes down what it gets.</summary>
    sealed class Listener : LoopbackServer
    {
        public readonly ConcurrentQueue<(string Path, string? Key, string Text)> Heard = new();

        protected override void Answer(HttpListenerContext call)
        {
            using var body = new StreamReader(call.Request.InputStream);
            Heard.Enqueue((call.Request.RawUrl!, call.Request.Headers["Authorization"], body.ReadToEnd()));
            call.Response.Close();
        }

        /// <summary>All events that came to this address.</summary>
        public List<JsonTree> At(string path) =>
            [
                .. Heard
                    .Where(message => message.Path == path)
                    .SelectMany(message => Json.Tree(message.Text)["events"].Items),
            ];
    }

    static KVR_Analytics Begin(TestHost game, Listener server, Action<KVR_AnalyticsConfig>? change = null)
    {
        World.Current.System<WebSystem>().Instead = null;
        var config = KVR_AnalyticsConfig.Instance!;
        (config.sendToAttribution, config.attributionAddress) = (true, server.Address + "attribution");
        (config.sendToSocial, config.socialAddress) = (true, server.Address + "social");
        config.attributionApiKey = "the key";
        change?.Invoke(config);
        World.New("Consent").Add<KVR_DataUsage>();
        var hub = World.New("Analytics").Add<KVR_Analytics>();
        _ = hub.InitializeAsync(default);
        game.Frames(3);
        return hub;
    }

    /// <summary>Plays until so many events have come to an address.</summary>
    static void Deliver(TestHost game, Listener server, string path, int count) =>
        Until(game, () => server.At(path).Count >= count);

    /// <summary>Plays until something is so: real time passes for the server.</summary>
    static void Until(TestHost game, Func<bool> test)
    {
        for (int i = 0; !test(); i++)
        {
            Assert.True(i < 5000, "Still not so");
            Play(game);
        }
    }

    /// <summary>As long as every service needs to send what it has.</summary>
    static void LetThemSend(TestHost game)
    {
        for (int i = 0; i < 60; i++)
            Play(game);
    }

    static void Play(TestHost game)
    {
        game.Run(0.5f);
        Thread.Sleep(2);
    }

    static readonly Dictionary<string, object?> impression = new()
    {
        ["currency"] = "EUR",
        ["placement"] = "a \"b\"",
        ["creativeId"] = "7",
    };

    static void Report(KVR_Analytics hub)
    {
        hub.SendIAPEvent("EUR", "gold", 4.99f, "data", "t1", "sign");
        hub.SendLevelStarted("Lvl_3_2");
        hub.SendUniqueEvent(KVR_Analytics.EVT_PT_1H_FIRST_3D);
        hub.SendAdImpressionEvent(0.002, "net", "unit", "REWARDED", nameof(MediationAdsProvider), impression);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Each_gets_its_own_and_nothing_when_it_is_off(bool isOn)
    {
        using var server = new Listener();
        using var game = new TestHost();
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        var hub = Begin(game, server, config =>
            (config.sendToAttribution, config.sendSocialIAP) = (isOn, isOn)
        );
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        Report(hub);
        Deliver(game, server, "/social", isOn ? 4 : 3);
        if (isOn)
            Deliver(game, server, "/attribution", 4);
        else
            LetThemSend(game);

        var social = server.At("/social");
        Assert.Equal(
            isOn ? "launch purchase event event" : "launch event event",
            string.Join(' ', social.Select(one => one["kind"].Text))
        );
        Assert.Equal(KVR_Analytics.EVT_PT_1H_FIRST_3D, social[^2]["name"].Text);
        Assert.Equal("EUR", social[^1]["parameters"]["currency"].Text);
        Assert.DoesNotContain(server.Heard, one => one.Path == "/social" && one.Text.Contains("sign"));
        var attribution = server.At("/attribution");
        if (!isOn)
        {
            Assert.Empty(attribution);
            return;
        }
        Assert.Equal(
            "google_play_transaction event event impression",
            string.Join(' ', attribution.Select(one => one["kind"].Text))
        );
        Assert.Equal(("data", "4.99"), (attribution[0]["purchase_data"].Text, attribution[0]["price"].Text));
        Assert.Equal("a \"b\"", attribution[3]["impression"]["placement"].Text);
        var message = server.Heard.First(one => one.Path == "/attribution");
        Assert.Equal("Bearer the key", message.Key);
        Assert.DoesNotContain("the key", message.Text);
        Assert.DoesNotContain(game.Log.Lines, line =>
            line.Text.Contains("the key") || line.Text.Contains("sign")
        );
    }

    [Theory]
    [InlineData(UserResponse.No)]
    [InlineData(UserResponse.Unknown)]
    public void Without_a_yes_they_hear_nothing_and_nothing_is_kept_for_them(UserResponse answer)
    {
        using var server = new Listener();
        using var game = new TestHost();
        var hub = Begin(game, server, config => config.sendSocialIAP = true);
        Report(hub);
        KVR_DataUsage.SetUserConsent(answer);
        Report(hub);
        LetThemSend(game);
        Report(hub);
        game.Restart();
        Assert.False(Files.Exists("events_attribution.json") || Files.Exists("events_social.json"));
        hub = Begin(game, server);
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        Deliver(game, server, "/social", 1);
        Assert.Equal(["launch"], server.At("/social").Select(one => one["kind"].Text));
        Assert.Empty(server.At("/attribution"));

        // He takes his word back, and with it goes the number that they knew him by.
        const string Number = "KVR_Analytics_PlayerId_social";
        Assert.True(PlayerPrefsKVR.HasKey(Number));
        KVR_DataUsage.SetUserConsent(answer);
        Until(game, () => !PlayerPrefsKVR.HasKey(Number)); // an answer may still be on its way
    }

    [Fact]
    public void They_hear_of_him_although_his_disk_takes_and_gives_nothing()
    {
        using var server = new Listener();
        using var game = new TestHost();
        game.Log.Allow("Settings could not be saved");
        game.Log.Allow("A key could not be kept");
        Files.Write("events_social.json", "[]");
        game.Disk.Room = Room.ReadOnly;
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        var hub = Begin(game, server);
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        Deliver(game, server, "/social", 1);
        Report(hub);
    }

    const string Google =
        """{"Store":"GooglePlay","TransactionID":"w","Payload":"{\"json\":\"D\",\"signature\":\"S\"}"}""";
    const string Unsigned =
        """{"Store":"GooglePlay","TransactionID":"w","Payload":"{\"json\":\"D\",\"signature\":\"\"}"}""";
    const string Amazon =
        """{"Store":"AmazonApps","TransactionID":"w","Payload":"{\"receiptId\":\"R\",\"amazonUserId\":\"U\"}"}""";
    const string AmazonBare = """{"Store":"Amazon","TransactionID":"w","Payload":"{\"userId\":\"U\"}"}""";
    const string Elsewhere = """{"Store":"Corner","Payload":"x"}""";

    [Theory]
    [InlineData(AttributionAppStore.GooglePlay, Google, "w D S")]
    [InlineData(AttributionAppStore.GooglePlay, Unsigned, "t given s", "missing json or signature")]
    [InlineData(AttributionAppStore.GooglePlay, Elsewhere, "t given s")]
    [InlineData(AttributionAppStore.GooglePlay, "{\"Payload\"", "t given s", "it is no JSON")]
    [InlineData(AttributionAppStore.Amazon, Amazon, "R U")]
    [InlineData(AttributionAppStore.Amazon, AmazonBare, "w U")]
    [InlineData(AttributionAppStore.Other, Google, "purchase 4")]
    public void Receipts_are_unwrapped(
        AttributionAppStore store,
        string receipt,
        string expected,
        string? error = null
    )
    {
        using var server = new Listener();
        using var game = new TestHost();
        if (error is not null)
            game.Log.Expect(error);
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        var hub = Begin(game, server, config => config.attributionAppStoreType = store);
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        hub.SendIAPEvent("EUR", "gold", 4.99f, receipt, "t", "s");
        Deliver(game, server, "/attribution", 1);
        var sale = server.At("/attribution")[0];
        string[] members =
        [
            "transaction_id",
            "purchase_data",
            "signature",
            "receipt_id",
            "user_id",
            "name",
            "value",
        ];
        Assert.Equal(
            expected,
            string.Join(' ', members.Select(name => sale[name].Text).Where(text => text != ""))
                .Replace(receipt, "given")
        );
    }

    [Theory]
    [InlineData("price", 4.99f, "4")]
    [InlineData("revenue", 0.002, "0")]
    [InlineData("amount", "much", "")]
    [InlineData("level_name", "Lvl_3_2", "12")]
    public void Event_carries_one_whole_number_or_none(string name, object value, string expected)
    {
        using var server = new Listener();
        using var game = new TestHost();
        game.Log.Expect("An item with the same key has already been added. Key: score");
        game.Log.Expect("level_complete is not sent");
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        var hub = Begin(game, server);
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        hub.SendLevelCompleted("x", 5, new Dictionary<string, object?> { ["score"] = 6 });
        hub.SendCustomEvent(
            new('e', 81),
            new Dictionary<string, object?> { [name] = value, ["other"] = 12L }
        );
        Deliver(game, server, "/attribution", 1);
        var sent = Assert.Single(server.At("/attribution"));
        Assert.Equal((80, expected), (sent["name"].Text.Length, sent["value"].Text));
    }

    [Fact]
    public void Scene_reports_through_events_of_its_own()
    {
        using var game = new TestHost();
        var bridge = World.New("Bridge").Add<KVR_AnalyticsBridge>();
        var heard = new List<object>();
        bridge.SendProgressionEvent.Add(value => heard.Add(value));
        bridge.SendResourceEvent.Add(value => heard.Add(value));
        bridge.ProgressionEvent(KVR_AnalyticsBridge.ProgressionType.Complete, "street", 120);
        bridge.ResourceEvent((KVR_AnalyticsBridge.ResourceFlowType)9, "Money", 2, "gun", "rifle");
        Assert.Equal([("Complete", "street", 120), ((string?)null, "Money", 2f, ("gun", "rifle"))], heard);
        bridge.ChangeEventNameDivider("/");
        Assert.Equal("a/b/c", bridge.FormatEventName("a", "b", "c", "", "e"));
    }
}
