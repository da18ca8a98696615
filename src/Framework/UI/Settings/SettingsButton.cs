namespace quillmoor.uimanager.runtime;

/// <summary>Opens the settings, and so holds the game, when the button on its object is pressed.</summary>
public sealed class SettingsButton : Component
{
    protected override void Awake() => Get<Button>()!.OnClick.Add(Open);

    static void Open() => Here.Screens?.OpenSettingsMenu();
}
