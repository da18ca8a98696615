using System.Text;
using Duskline.Framework;
using quillmoor.bridge;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests.Levels;

public sealed class ReportTests
{
    [Fact]
    public void The_server_hears_where_players_begin_and_fall()
    {
        using var game = new TestHost();
        game.Web.Answer("events.test", "");
        KVR_AnalyticsConfig.Instance!.eventsAddress = "https://events.test/";
        game.Load("Main");
        game.Until(() => World.Find<KVR_MainMenuController>().Alive());
        game.Run(1);
        game.Tap("Play");
        game.Until(() => GameManager.Instance!.IsInputActive);
        KVR_GameSettings.Instance!.FailStarted();
        game.Run(20);

        var reports = game
            .Web.Asked.Where(request => request.Body is not null)
            .SelectMany(request => Json.Tree(Encoding.UTF8.GetString(request.Body!))["events"].Items)
            .Select(one => $"{one["status"].Text} {one["progression01"].Text}{one["name"].Text}")
            .ToList();
        foreach (var expected in (string[])["1 Lvl_1_1", "1 level_1", " Fail_1_1", "3 Fail_1_1", "3 level_1"])
            Assert.Single(reports, expected);
    }
}
