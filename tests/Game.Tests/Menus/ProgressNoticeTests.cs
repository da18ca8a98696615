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
        var disk = new FullDisk();
        using var game = new TestHost();
        Files.Use(disk);
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        game.OpenMenu();
        game.Run(5);
        KVR_UIManager.Instance!.settingsManager.AskToQuit();
        game.Run(1);
        Assert.True(IsShown("UI_QuitWords"));
        game.Tap("No");
        game.Run(1);

        disk.IsFull = true;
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
        disk.IsFull = false;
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

    sealed class FullDisk : IFileStore
    {
        readonly MemoryStore files = new();

        public volatile bool IsFull;
        public string Folder => "";

        public bool Exists(string name) => files.Exists(name);

        public byte[]? Read(string name) => files.Read(name);

        public void Write(string name, byte[] bytes)
        {
            if (IsFull)
                throw new IOException("disk full");
            files.Write(name, bytes);
        }

        public void Move(string name, string newName) => files.Move(name, newName);

        public void Delete(string name) => files.Delete(name);
    }
}
