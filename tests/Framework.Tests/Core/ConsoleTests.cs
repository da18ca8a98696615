namespace Duskline.Framework.Tests;

public sealed class ConsoleTests
{
    [Fact]
    public void Added_buttons_stand_in_order_before_the_consoles_own()
    {
        using var game = new TestHost();
        World.New("Haptics").Add<KVR_HapticManager>();
        var console = Assets.Load<Template>("ui/console")!.Instantiate().Get<KVR_Console>()!;
        var list = console.customButtonParent!;
        World.New("Close", list);
        console.defaultButtonsCount = 1;
        int pressed = 0;
        console.SpawnButton("Damage", () => pressed++);
        console.SpawnButton("Ammo", null);
        Assert.Equal(["Damage", "Ammo", "Close"], list.Children.Select(button => button.Name));

        console.panel!.SetActive(true);
        game.Frames(2);
        game.Tap("Damage");
        Assert.Equal(1, pressed);
    }

    [Fact]
    public void A_recording_hides_all_but_the_listed_and_brings_back_what_it_hid()
    {
        using var game = new TestHost();
        var menu = World.New("Menu").Add<Canvas>();
        var off = World.New("Off").Add<Canvas>();
        off.Enabled = false;
        var kept = World.New("Pointer", World.New("Kept")).Add<Canvas>();
        var monitor = World.New("Monitor").Add<KVR_RecordingMonitor>();
        monitor.whitelistNames.Add("Kept");
        game.Frames(2);
        Assert.Equal((false, false, true), (menu.Enabled, off.Enabled, kept.Enabled));
        World.Destroy(monitor);
        game.Frames(1);
        Assert.Equal((true, false, true), (menu.Enabled, off.Enabled, kept.Enabled));
    }
}
