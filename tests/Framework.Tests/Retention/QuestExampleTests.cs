/*
 * Runs the example scene, in which several quest managers with different cycles work side by side.
 * Open loads it and waits until the managers are ready; the test then completes levels, restarts,
 * and compares stored records and windows. It goes on to a new week and ends with the
 * demonstration that the scene's own button starts.
 */
using Duskline.Framework;
using quillmoor.dailyquest.runtime;
using quillmoor.dailyquest.runtime.examples;
using quillmoor.dailyquest.runtime.tests;

namespace Duskline.Tests.Retention;

/// <summary>The makers' scene, with quests by the day, the week and the month.</summary>
public class QuestExampleTests
{
    /// <summary>
    /// Needed again after a restart, since the example and its managers are then new objects.
    /// </summary>
    static MultiQuestTypeExample Open(TestHost game)
    {
        game.Load("retention");
        var all = new List<DailyQuestManager>();
        World.FindAll(all);
        game.Until(() => all.TrueForAll(manager => manager.IsInitialized), 10);
        game.Run(1);
        return World.Find<MultiQuestTypeExample>()!;
    }

    [Fact]
    public void Cycles_keep_their_progress_apart_and_each_button_opens_its_own()
    {
        using var game = new TestHost();
        var example = Open(game);
        example.OnPlayerCompleteLevel();
        game.Restart();
        example = Open(game);
        example.OnPlayerCompleteLevel();
        // The 2 counts one level from before the restart and one after it, out of 10.
        Assert.Equal(
            "0_1_2_False_0_CompleteWeeklyLevels_10",
            PlayerPrefsKVR.GetString("WeeklyQuest:0:1:", "")
        );
        Assert.Equal(
            "0_0_2_False_0_CompleteMonthlyLevels_40",
            PlayerPrefsKVR.GetString("MonthlyQuest:0:0:", "")
        );

        game.Tap("By the week");
        game.Run(1);
        var lines = new List<DailyQuestUiAssigner>();
        World.FindAll(lines);
        lines.RemoveAll(line => line._Sliders.Count == 0);
        // Just the weekly orders are listed: one untouched, the other at the stored 2 of 10.
        Assert.Equal(["0/3", "2/10"], lines.Select(line => line._Texts[1].Text));
        // Seven days end the week but not the month, so only the weekly record may be cleared.
        game.Day(7);
        game.Frames(1);
        Assert.False(PlayerPrefsKVR.HasKey("WeeklyQuest:0:1:"));
        Assert.True(PlayerPrefsKVR.HasKey("MonthlyQuest:0:0:"));

        DailyQuestManager.Find("WeeklyQuest")!.CloseQuestWindow();
        game.Run(1);
        game.Tap("Steps");
        game.Until(() => game.Log.Has("Enhanced Features Demonstration Complete"), 10);
        World.Find<CompilationTest>()!.TestCompilation();
        Assert.True(game.Log.Has("Valid name: True, Time: 01:00:00, Save: 0_0_0_False_0_Test_10"));
    }
}
