/*
 * Checks the analytics hub from its start to its end: who receives events, how play time and
 * sessions are counted, and what goes out over the web. Two means of watching are used.
 * NotedEvents registers as a provider and notes calls as text, while the web tests read the
 * request bodies that TestHost recorded. Tests create a TestHost first, then a hub through Hub,
 * StartedHub or WithService, and move the game on with Frames or Run before they look. Restart
 * stands between two runs of the game where stored state matters.
 */
using System.Text;

namespace Duskline.Framework.Tests;

using Parameters = IReadOnlyDictionary<string, object?>;

/// <summary>A service that writes down what reaches it.</summary>
sealed class NotedEvents : IAnalyticsProvider
{
    /// <summary>
    /// Notes stand in the order of the calls, so a test can compare the whole list and catch a
    /// missing, doubled or misplaced event.
    /// </summary>
    public List<string> Events = [];
    /// <summary>
    /// Holds the provider's start open until a test completes it. A provider registered after the
    /// hub has started gets its events even though this is never completed.
    /// </summary>
    public TaskCompletionSource Ready = new();

    /// <summary>
    /// Registers itself on construction, so a later RegisterToService on the same hub is a second
    /// registration of the same provider.
    /// </summary>
    public NotedEvents(KVR_Analytics hub) => hub.RegisterProvider(this);

    public void RegisterToService(KVR_Analytics analytics) => analytics.RegisterProvider(this);

    public Task InitializeAsync() => Ready.Task;

    public void SendCustom(string eventName, Parameters? parameters) => Events.Add(eventName);

    public void SendLevelStart(string levelName, Parameters? parameters) => Events.Add($"start {levelName}");

    public void SendLevelFailed(string levelName, Parameters? parameters) => Events.Add($"fail {levelName}");

    public void SendLevelCompleted(string levelName, int score, Parameters? parameters) =>
        Events.Add($"done {levelName} {score}");

    public void SendResourceGainedEvent(string c, float amount, string type, string id, Parameters? p) =>
        Events.Add($"gain {c} {amount} {type} {id}");

    public void SendResourceSpentEvent(string c, float amount, string type, string id, Parameters? p) =>
        Events.Add($"spend {c} {amount} {type} {id}");

    public void SendAdEvent(
        AdAction action,
        AdType type,
        string sdk,
        string place,
        AdError why,
        Parameters? p
    ) => Events.Add($"ad {action} {type} {sdk} {place} {why}");

    public void SendAdEvent(AdAction action, AdType type, string sdk, string place, Parameters? p) =>
        Events.Add($"ad {action} {type} {sdk} {place}");

    public void SendIAPEvent(string currency, string item, float price, Parameters? p) =>
        Events.Add($"buy {item}");

    /// <summary>
    /// Adds the fifth argument to the note, which the shorter overload can't do, so the notes tell
    /// the two apart.
    /// </summary>
    public void SendIAPEvent(
        string c,
        string item,
        float price,
        string r,
        string t,
        string s,
        Parameters? p
    ) => Events.Add($"buy {item} {t}");

    public void SendAdImpression(
        double earned,
        string network,
        string unit,
        string form,
        string sdk,
        Parameters? p
    ) => Events.Add($"earned {network} {unit}");

    /// <summary>
    /// Leaves a last note, which lets a test see that the hub disposed its providers and that
    /// nothing came afterwards.
    /// </summary>
    public void Dispose() => Events.Add("bye");
}

public sealed class AnalyticsTests
{
    static KVR_Analytics Hub() => World.New("Analytics").Add<KVR_Analytics>();

    /// <summary>
    /// Needs a living TestHost. The assert makes a start that takes more than two frames fail here
    /// and not in some later, less clear check.
    /// </summary>
    static KVR_Analytics StartedHub(TestHost game)
    {
        var hub = Hub();
        var step = hub.InitializeAsync(default);
        game.Frames(2);
        Assert.True(step.IsCompletedSuccessfully);
        return hub;
    }

    [Fact]
    public void Events_reach_every_service_in_order_once_all_are_ready()
    {
        using var game = new TestHost();
        var levels = World.New("Hub").Add<KVR_GameSettings>();
        var hub = Hub();
        var (first, second) = (new NotedEvents(hub), new NotedEvents(hub));
        // A repeated registration must change nothing: the list below holds the first provider
        // once, and still ahead of the second.
        first.RegisterToService(hub);
        Assert.Equal<IAnalyticsProvider>([first, second], hub.Providers);

        var step = hub.InitializeAsync(default);
        // With one of two providers ready the hub's start must stay open, however many frames
        // pass.
        first.Ready.SetResult();
        game.Frames(3);
        Assert.False(step.IsCompleted);
        second.Ready.SetResult();
        game.Frames(3);
        Assert.True(step.IsCompletedSuccessfully);

        // The level source has not been initialized yet, so this start reaches nobody. The same
        // call after InitializeAsync is noted as "start level_1".
        levels.LevelStarted();
        Assert.Empty(first.Events);
        _ = levels.InitializeAsync(default);
        game.Frames(3);
        levels.LevelStarted();
        levels.FailStarted();
        hub.SendAdFailedShowEvent(AdType.Banner, "house", "menu", AdError.NoFill);
        hub.SendUniqueEvent("once");
        // The repeat is swallowed: "once" stands a single time in the expected list.
        hub.SendUniqueEvent("once");
        // Destroying the hub disposes its providers, which note "bye". The level started after
        // that must add nothing behind it.
        World.Destroy(hub.Object);
        game.Frames(1);
        levels.LevelStarted();

        string[] expected =
        [
            "start level_1",
            "fail level_1",
            "ad FailedShow Banner house menu NoFill",
            "once",
            "bye",
        ];
        Assert.Equal(expected, first.Events);
        Assert.Equal(expected, second.Events);
    }

    [Fact]
    public void Playtime_and_sessions_count_over_starts_but_not_in_the_background()
    {
        using var game = new TestHost();
        var hub = StartedHub(game);
        game.Run(40);
        Assert.Equal(40, hub.Playtime(), 0.5);
        // The two clocks are not interchangeable: after the same 40 seconds Playtime reads about
        // 40 and SeasonTime about 10.
        Assert.Equal(10, hub.SeasonTime(), 0.5);
        // The pause ends with the using block, so its 600 seconds fall wholly inside it and
        // Playtime stays at 40.
        using (App.Pause("checkout"))
            game.Run(600);
        Assert.Equal(40, hub.Playtime(), 0.5);
        Assert.Equal((1, 0), (hub.SeasonCount(), hub.Retention()));

        game.Restart();
        game.Day(1);
        hub = StartedHub(game);
        var noted = new NotedEvents(hub);
        // Play time carries over the restart, while the second start raises the count from 1 to 2
        // and the day that passed raises retention from 0 to 1.
        Assert.Equal(40, hub.Playtime(), 0.5);
        Assert.Equal((2, 1), (hub.SeasonCount(), hub.Retention()));
        // Raises the stored count from 2 to 4 while the hub is running. The event can only come if
        // the hub looks at the stored value again after its start.
        PlayerPrefsKVR.SetInt(KVR_Analytics.SESSION_COUNT_KEY, 4);
        game.Run(11);
        Assert.Equal([KVR_Analytics.EVT_RET_1D_SES_GT3], noted.Events);
    }

    [Fact]
    public void The_service_waits_for_the_players_answer_and_keeps_what_it_could_not_send()
    {
        using var game = new TestHost();
        // Five events are sent over the two runs, yet the messages hold four. The one left out is
        // the purchase without a receipt, since the entry at index 1 later shows "a receipt".
        game.Log.Expect("Event DROPPED");
        var hub = WithService(game);
        hub.SendCustomEvent(
            "Quest",
            new Dictionary<string, object?>
            {
                ["a"] = 1,
                ["b"] = null,
                ["c"] = "x",
            }
        );
        hub.SendIAPEvent("EUR", "gold", 4.99f);
        game.Run(60);
        // Without an answer from the player not even a request may go out. The quest event must
        // still outlive the restart, as it leads the first message below.
        Assert.Empty(game.Web.Asked);

        game.Restart();
        hub = WithService(game);
        hub.SendIAPEvent("EUR", "gold", 4.99f, "a receipt", "7", "a signature");
        hub.SendLevelCompleted("Lvl_1_2", 30, new Dictionary<string, object?> { ["left out"] = 1 });
        hub.SendLevelStarted("Lvl_1_3", new Dictionary<string, object?> { ["userId"] = "ada", ["place"] = "hall" });
        World.New("Consent").Add<KVR_DataUsage>();
        KVR_DataUsage.SetUserConsent(UserResponse.No);
        // Counted after the refusal is set, so that only requests made during the next 50 seconds
        // enter the comparison.
        int before = game.Web.Asked.Count;
        game.Run(50);
        // Refused at first, and tried again after a longer pause.
        Assert.Equal(before + 2, game.Web.Asked.Count);
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        // From here the server accepts, so one more request is enough and the remaining time
        // brings no repeats.
        game.Web.Answer("events.test", "");
        game.Run(120);
        Assert.Equal(before + 3, game.Web.Asked.Count);

        var messages = game.Web.Asked.ConvertAll(request =>
            Json.Tree(Encoding.UTF8.GetString(request.Body!))
        );
        var (refused, taken) = (messages[0], messages[^1]);
        // The null parameter is skipped in the name: 1, null and "x" give "Quest:1:x".
        Assert.Equal(["Quest:1:x", "", "", ""], refused["events"].Items.Select(one => one["name"].Text));
        // The price travels in hundredths, 4.99 as 499.
        Assert.Equal(
            (499, 30),
            (refused["events"][1]["amount"].Number, refused["events"][2]["score"].Number)
        );
        Assert.False(refused["events"][2]["custom_fields"].Exists);
        var fields = refused["events"][3]["custom_fields"];
        Assert.Equal((false, "hall"), (fields["userId"].Exists, fields["place"].Text));
        // Player and receipt are decided on when a message is sent, not when the event is
        // recorded: the same purchase goes out without them after No and with them after Yes.
        Assert.Equal((false, false), (refused["player"].Exists, refused["events"][1]["receipt"].Exists));
        Assert.Equal((true, "a receipt"), (taken["player"].Exists, taken["events"][1]["receipt"].Text));
    }

    [Fact]
    public void Odd_numbers_and_new_scenes_lose_no_event()
    {
        using var game = new TestHost();
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        World.New("Consent").Add<KVR_DataUsage>();
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        game.Web.Answer("events.test", new WebAnswer(WebResult.HttpError, 429));
        var hub = WithService(game);
        // 1e300 is far beyond the range of a float. It must arrive as 0, as must the NaN below,
        // without costing the event or its other fields.
        hub.SendAdImpressionEvent(1e300, "net", "unit", "REWARDED", nameof(MediationAdsProvider));
        hub.SendLevelStarted("a", new Dictionary<string, object?> { ["speed"] = float.NaN, ["n"] = 7 });
        // The first two events were recorded by a hub that is gone before anything is sent. The
        // new hub must pass them on ahead of its own.
        World.Destroy(hub.Object);
        hub = WithService(game);
        // An empty parameter adds nothing to the name, not even a separator, so "Quest" arrives
        // bare.
        hub.SendCustomEvent("Quest", new Dictionary<string, object?> { ["a"] = "" });
        game.Run(16);
        Assert.Single(game.Web.Asked);
        // A busy server gets them later, all at once.
        game.Web.Answer("events.test", "");
        game.Run(31);
        var sent = Json.Tree(Encoding.UTF8.GetString(game.Web.Asked[1].Body!))["events"];
        Assert.Equal("impression progression design", string.Join(' ', sent.Items.Select(e => e["kind"].Text)));
        Assert.Equal(
            "0 0 7 Quest",
            $"{sent[0]["revenue"].Text} {sent[1]["custom_fields"]["speed"].Text} "
                + $"{sent[1]["custom_fields"]["n"].Text} {sent[2]["name"].Text}"
        );
    }

    [Fact]
    public void Nothing_goes_where_others_could_read_along()
    {
        using var game = new TestHost();
        game.Log.Expect("must begin with https://");
        KVR_AnalyticsConfig.Instance!.eventsAddress = "http://events.test/";
        // The start still succeeds with a plain http address. The service is simply not among the
        // providers.
        Assert.Empty(StartedHub(game).Providers);
    }

    /// <summary>
    /// Sets an https address before the hub starts, as the service is left out for a plain http
    /// one. Tests call it again after a restart or when the hub was destroyed.
    /// </summary>
    static KVR_Analytics WithService(TestHost game)
    {
        KVR_AnalyticsConfig.Instance!.eventsAddress = "https://events.test/";
        return StartedHub(game);
    }

    /// <summary>
    /// Parts are joined with colons up to the first empty one after the second. The second is
    /// written even when empty, so "a" and "" give "a:", and "x" and "y" behind the gap are lost.
    /// </summary>
    [Theory]
    [InlineData("DailyQuest:Claim:Level_3", "DailyQuest", "Claim", "Level_3", "", "")]
    [InlineData("a:", "a", "", "", "x", "y")]
    [InlineData("a:b:c:d:e", "a", "b", "c", "d", "e")]
    public void Names_end_at_the_first_gap(
        string expected,
        string a,
        string b,
        string? c,
        string? d,
        string? e
    )
    {
        using var game = new TestHost();
        Assert.Equal(expected, Hub().FormatEventName(a, b, c, d, e));
    }
}
