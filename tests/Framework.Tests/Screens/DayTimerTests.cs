using Duskline.Framework;

namespace Duskline.Tests.Screens;

public class DayTimerTests
{
    const string Key = "Crate";

    static KVR_TimerDay Make(int uses = 1)
    {
        var holder = World.New("Timer");
        holder.SetActive(false);
        var timer = holder.Add<KVR_TimerDay>();
        (timer.TimerKey, timer.hours, timer.lockAfter) = (Key, 24, uses);
        timer.targetButton = World.New("Button").Add<Button>();
        timer.timerText = World.New("Text").Add<Text>();
        timer.DisableUIWhenTimerStarts = [timer.targetButton.Object];
        timer.EnableTimerWhenTimerStarts = [timer.timerText.Object];
        holder.SetActive(true);
        return timer;
    }

    static (bool, bool, bool) State(KVR_TimerDay timer) =>
        (timer.targetButton!.Interactable, timer.targetButton.Object.Active, timer.timerText!.Object.Active);

    static readonly (bool, bool, bool) Free = (true, true, false),
        Locked = (false, false, true);

    [Fact]
    public void It_waits_a_day_also_while_the_game_is_closed()
    {
        using var game = new TestHost();
        var timer = Make();
        Assert.Equal((Free, false), (State(timer), KVR_TimerDay.IsLocked(Key)));
        timer.StartTimer();
        game.Frames(1);
        Assert.Equal("23:59:59", timer.timerText!.Text);
        game.Run(1.1f);
        Assert.Equal((Locked, "23:59:59"), (State(timer), timer.timerText.Text));

        game.Pass(TimeSpan.FromHours(5));
        game.Restart();
        timer = Make();
        game.Frames(1);
        Assert.Equal((Locked, true), (State(timer), KVR_TimerDay.IsLocked(Key)));
        Assert.StartsWith("18:59:5", timer.timerText!.Text);

        game.Pass(TimeSpan.FromHours(19));
        var left = "";
        timer.LockAfterInfoEvent.Add(uses => left = uses);
        game.Run(1.1f);
        Assert.Equal((Free, "1", false), (State(timer), left, KVR_TimerDay.IsLocked(Key)));

        timer.StartTimer();
        game.Day(-2); // his clock is set back while he looks on
        game.Run(1.1f);
        game.Day();
        game.Run(1.1f);
        Assert.Equal(Free, State(timer));
    }

    [Fact]
    public void Three_uses_lock_with_the_third()
    {
        using var game = new TestHost();
        var timer = Make(uses: 3);
        var unlocked = 0;
        timer.EnableButtonEvent.Add(() => unlocked++);
        timer.AwakeCheck(); // he comes back to the page: nothing was locked
        timer.StartTimer();
        Assert.Equal((Free, 2, 0), (State(timer), timer.lockAfterInternal, unlocked));
        game.Day();
        game.Run(1.1f);
        Assert.Equal((3, 1), (timer.lockAfterInternal, unlocked));
        for (var i = 0; i < 3; i++)
            timer.StartTimer();
        Assert.Equal(Locked, State(timer));
        game.Day();
        game.Restart();
        Assert.Equal((Free, 3), (State(timer = Make(uses: 3)), timer.lockAfterInternal));
    }

    [Theory]
    [InlineData(null)] // the clock was set back by two days
    [InlineData("no date")]
    [InlineData("99999999999999999999")]
    [InlineData("")]
    public void Nobody_waits_for_longer_than_a_day(string? stored)
    {
        using var game = new TestHost();
        Make().StartTimer();
        if (stored is not null)
            PlayerPrefsKVR.SetString(Key, stored);
        else
            game.Day(-2);
        game.Restart();
        var timer = Make();
        Assert.Equal(stored is null ? Locked : Free, State(timer));
        game.Day();
        game.Run(1.1f);
        Assert.Equal((Free, 1), (State(timer), timer.lockAfterInternal));
    }
}
