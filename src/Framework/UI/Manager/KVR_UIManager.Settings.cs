namespace quillmoor.uimanager.runtime;

public sealed partial class KVR_UIManager
{
    public KVR_SettingsManager settingsManager = new();

    IDisposable? pause;

    [State]
    public bool settingsOpen;

    public void SwitchSettings()
    {
        Initialize();
        if (settingsOpen)
            ClsoeSettingsMenu();
        else
            OpenSettingsMenu();
    }

    /// <summary>Over whatever is going on; the game stands still meanwhile.</summary>
    public void OpenSettingsMenu()
    {
        Initialize();
        // Behind a loading screen nobody could close it, and the screen would wait for ever with the game.
        if (KVR_GameScreenManager.Instance.OrNull() is { IsLoading: true })
            return;
        if (settingsManager.ShownPanel is not { } panel)
            return;
        settingsOpen = true;
        if (settingsManager.pauseGameWhenMenuOpen)
            pause ??= World.Clock.Hold("settings");
        panel.TryAddCanvasComponent(); // over whatever is up now
        panel.ForceOpen();
    }

    public void ClsoeSettingsMenu()
    {
        if (settingsOpen)
            settingsManager.ShownPanel?.ForceClose();
    }

    /// <summary>The game goes on as soon as the panel begins to close, by whichever button.</summary>
    void SettingsMenuClosed()
    {
        settingsOpen = false;
        pause?.Dispose();
        pause = null;
    }

    void PrepareSettings()
    {
        settingsManager.Initialize();
        settingsManager.ShownPanel?.PreCloseAction.Add(SettingsMenuClosed);
    }
}
