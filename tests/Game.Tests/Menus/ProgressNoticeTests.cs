using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests;

public class ProgressNoticeTests
{
    static bool IsShown(string term) =>
        KVR_UIManager
            .Instance!.GetspawnedUIsWithTag("Popup")
            .Exists(window => window.texts.Exists(text => text.Text == Words.Find(term)));

    [Fact]
    public void A_disk_that_fills_up_while_he_is_at_home_is_told_of_and_nothing_is_called_saved()
    {
        using var game = new TestHost();
        game.OpenMenu();
        game.Run(5);
        KVR_UIManager.Instance!.settingsManager.AskToQuit();
        game.Run(1);
        Assert.True(IsShown("UI_QuitWords"));
        game.Tap("No");
        game.Run(1);

        game.Disk.Room = Room.Full;
        game.Log.Expect("Settings could not be saved");
        PlayerPrefsKVR.SetInt("gold", 1);
        Prefs.SetInt("page", 1);
        Assert.False(PlayerPrefsKVR.Save());
        game.Run(1);
        Assert.True(IsShown("UI_UnsavedWords"));
        game.Tap("Yes");
        game.Run(1);

        KVR_UIManager.Instance.settingsManager.AskToQuit();
        game.Run(1);
        Assert.True(IsShown("UI_QuitUnsavedWords"));
        Assert.False(IsShown("UI_QuitWords"));
        game.Disk.Room = Room.Free;
    }

    /// <summary>The notice comes late, and he has gone into a fight.</summary>
    [Fact]
    public void Of_a_disk_that_takes_nothing_he_is_told_once_and_at_home()
    {
        using var game = new TestHost();
        game.OpenMenuAt(9);
        game.Run(2);
        game.Slowness = _ => 2;
        game.Disk.Room = Room.ReadOnly;
        game.Log.Allow("Settings could not be saved");
        PlayerPrefsKVR.SetInt("gold", 1);
        Assert.False(PlayerPrefsKVR.Save());
        game.Run(0.5f);
        game.Tap("Play");
        game.Run(5);
        Assert.False(KVR_UIManager.Instance!.IsMenuCovered);
        Here.Game!.LeaveForMenu();
        game.Until(() => IsShown("UI_UnsavedWords"), 30);
        game.Run(1);
        game.Tap("Yes");
        game.Run(10);
        Assert.False(IsShown("UI_UnsavedWords"));
        game.Disk.Room = Room.Free;
        Assert.True(PlayerPrefsKVR.Save());
    }

    [Fact]
    public void A_start_that_fails_says_so_and_can_be_tried_again()
    {
        using var game = new TestHost();
        var step = InitializationProfile.GetDefault()!.Steps[0];
        (step.ScriptTypeName, step.ShouldCreateInstance) = ("NoSuchStep", true);
        game.Log.Expect(""); // whatever else misses the step
        game.Load("Main");
        game.Until(() => IsShown("UI_FailedStartWords"), 5);
        game.Run(1);
        game.Tap("No");
        game.Until(() => World.Find<KVR_MainMenuController>().Alive(), 30);
        game.Run(5);
        Assert.False(IsShown("UI_FailedStartWords"));
    }
}
