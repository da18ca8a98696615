using System.Diagnostics;
using Duskline.Tests;

namespace Duskline.Framework.Tests;

public sealed class SupportMailTests : IDisposable
{
    const string Password = "DUSKLINE_MAIL_PASSWORD";

    readonly MailServer server = new();
    readonly TestHost game = new();

    public SupportMailTests()
    {
        server.LetTestsTrustIt();
        Environment.SetEnvironmentVariable(Password, "very secret");
    }

    public void Dispose()
    {
        Environment.SetEnvironmentVariable(Password, null);
        game.Dispose();
        server.Dispose();
    }

    KVR_EmailSender Open(params string[] recipients)
    {
        var settings = SupportMailConfig.Instance!;
        (settings.host, settings.port, settings.account) = ("localhost", server.Port, "game@example.org");
        var form = World.New("Form").Add<KVR_EmailSender>();
        form.ProjectName = "Duskline";
        form.WhoGetThisEmails = [.. recipients];
        form.formGameObject = World.New("Fields");
        form.timerGameObject = World.New("Locked");
        form.timerText = World.New("Time").Add<Text>();
        form.sendButton = World.New("Send").Add<Button>();
        game.Frames(2);
        return form;
    }

    void Send(KVR_EmailSender form, string email, string message)
    {
        form.GetEmail(email);
        form.GetMessage(message);
        form.SendEmailByButton();
        form.SendEmailByButton(); // a double click
        Assert.False(form.sendButton!.Interactable);
        var limit = Stopwatch.StartNew();
        for (; !form.sendButton.Interactable && limit.Elapsed.TotalSeconds < 30; Thread.Sleep(1))
            game.Frames(1);
        Assert.True(form.sendButton.Interactable);
    }

    [Fact]
    public void A_mail_arrives_once_for_each_of_us_with_all_that_helps_and_nothing_that_runs()
    {
        World.New("Hub").Add<KVR_GameSettings>();
        var form = Open("help@example.org", "boss@example.org");
        Send(form, "ada@example.org", "Grüße!\n<img src='http://spy'> & <b>User ID: #1</b>");

        Assert.Equal(["help@example.org", "boss@example.org"], server.Mails.Select(mail => mail.To));
        var (from, _, subject, body) = server.Mails[0];
        var id = KVR_EmailSender.SupportIdOf('O', Device.Id);
        Assert.Equal("game@example.org", from);
        Assert.Equal($"Support Request : Duskline [{id}] User ID: #{Device.Id}", subject);
        Assert.Contains(
            "Sender Email: ada@example.org <br> <br>Grüße!<br>&lt;img src='http://spy'&gt; &amp; &lt;b&gt;User",
            body
        );
        Assert.Contains("Global Level: 1<br>", body);
        Assert.Contains(
            $"Support ID: {id} <br>Platform: {Device.Platform} (IsAndroid: False, IsiOS: False) <br>App Version: ",
            body
        );
        Assert.Equal("game@example.org:very secret", server.Login);
        Assert.DoesNotContain("secret", body);

        // The form has given way to the clock, also after a restart.
        Assert.Equal((false, true), (form.formGameObject!.Active, form.timerGameObject!.Active));
        game.Run(1.1f);
        Assert.StartsWith("00:59:5", form.timerText!.Text);
        game.Restart();
        game.Pass(TimeSpan.FromMinutes(30));
        Assert.StartsWith("00:29:", Open().timerText!.Text);
        game.Pass(TimeSpan.FromMinutes(30));
        game.Run(1);
        Assert.False(PlayerPrefsKVR.HasKey("KVR_SupportTimerEndTime"));

        // Somebody set the clock back, or the file is odd.
        foreach (var odd in (string[])["soon", $"{DateTime.MaxValue.Ticks}", "99999999999999999999"])
        {
            PlayerPrefsKVR.SetString("KVR_SupportTimerEndTime", odd);
            Assert.True(Open().formGameObject!.Active);
        }
        var soon = World.Clock.GetUtcNow().AddMinutes(30).Ticks;
        PlayerPrefsKVR.SetString("KVR_SupportTimerEndTime", $"{soon}");
        form = Open();
        Assert.False(form.formGameObject!.Active);
        game.Day(-1); // while he looks on
        game.Run(1.1f);
        Assert.True(form.formGameObject.Active);
    }

    [Fact]
    public void What_he_typed_stays_when_it_cannot_be_sent()
    {
        game.Log.Expect("Error sending email");
        var form = Open("help@example.org", "nobody@example.org");
        Send(form, "a@", "Hello");
        Assert.Single(server.Mails);
        AssertOpen();

        SupportMailConfig.Instance!.host = "127.0.0.1"; // not the name in its certificate
        Send(form, "a@", "Hello");
        SupportMailConfig.Instance.host = "localhost";
        server.IsSilent = true;
        form.Patience = TimeSpan.FromSeconds(1);
        Send(form, "a@", "Hello");
        Assert.Single(server.Mails);
        AssertOpen();
        foreach (var (level, text, _, _) in game.Log.Lines)
        foreach (var secret in (string[])["very secret", "game@example.org", "localhost"])
            Assert.DoesNotContain(secret, text);

        void AssertOpen()
        {
            Assert.True(form.formGameObject!.Active);
            Assert.False(PlayerPrefsKVR.HasKey("KVR_SupportTimerEndTime"));
        }
    }

    [Theory]
    [InlineData('A', null, "A-608177081")]
    [InlineData('A', "", "A-166136261")]
    [InlineData('I', "", "I-166136261")]
    [InlineData('O', "abc", "O-440920331")]
    public void Support_ids_are_short_and_stay_the_same(char platform, string? device, string expected) =>
        Assert.Equal(expected, KVR_EmailSender.SupportIdOf(platform, device));

    [Theory]
    [InlineData("", "Own")]
    [InlineData("""{"games":[{"Title":"Served","Width":200}]}""", "Served")]
    [InlineData("""[{"Title":"Served"}, null]""", "Served")]
    [InlineData("""{"games":[]}""", "Own")]
    [InlineData("""{"games":"soon"}""", "Own")]
    [InlineData("<html>", "Own")]
    public void A_served_list_of_games_replaces_ours_and_rubbish_does_not(string served, string expected)
    {
        var games = new KVR_SupportConfig
        {
            defaultGames = [new() { Title = "Own" }],
            RemoteGamesJson = served,
        };
        Assert.Equal(expected, Assert.Single(games.GetGames()).Title);
    }
}
