using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests;

public sealed class ReminderQuestionTests : IDisposable
{
    readonly TestHost game = new();

    public void Dispose() => game.Dispose();

    /// <summary>Starts the game anew, and says whether it asks.</summary>
    bool IsAskedAtNextStart()
    {
        game.Restart();
        game.World.System<ReminderSystem>().ArePossible = true;
        game.OpenMenu();
        return Question.Alive();
    }

    static KVR_UIElement? Question =>
        KVR_UIManager
            .Instance!.GetspawnedUIsWithTag("Popup")
            .FirstOrDefault(one => one.Object.Name.StartsWith("Remind"));

    static ToggleButtonSetting Line =>
        KVR_UIManager
            .Instance!.settingsManager.settingsUI!.Settings.OfType<ToggleButtonSetting>()
            .Single(one => one.name == "Notifications");

    /// <summary>How many reminders wait while he is away.</summary>
    static int Leave()
    {
        App.SetFocus(false);
        var waiting = Reminders.Waiting.Count;
        App.SetFocus(true);
        return waiting;
    }

    [Fact]
    public void The_third_time_at_home_he_is_asked_once_and_the_settings_follow()
    {
        Assert.False(IsAskedAtNextStart() || IsAskedAtNextStart());
        Assert.Equal((false, 0), (Line.boolValue, Leave()));
        Assert.True(IsAskedAtNextStart());
        game.Tap("Yes");
        game.Run(1);
        Assert.Equal((true, 3), (Line.boolValue, Leave()));
        Assert.False(IsAskedAtNextStart());
        Assert.Equal((true, 3), (Line.boolValue, Leave()));

        game.Type(Key.Escape);
        game.TapOn(Line.button!);
        Assert.Equal((false, 0), (Line.boolValue, Leave()));
    }

    [Fact]
    public void Who_says_no_finds_the_switch_off_and_can_change_his_mind()
    {
        _ = (IsAskedAtNextStart(), IsAskedAtNextStart(), IsAskedAtNextStart());
        game.Tap("No");
        game.Run(1);
        Assert.Equal((false, 0), (Line.boolValue, Leave()));
        Assert.False(IsAskedAtNextStart());
        game.Type(Key.Escape);
        game.TapOn(Line.button!);
        Assert.Equal((true, 3), (Line.boolValue, Leave()));
    }
}
