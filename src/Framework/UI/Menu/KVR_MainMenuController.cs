namespace quillmoor.uimanager.runtime;

/// <summary>Stands on the main menu and tells everybody when it comes and goes.</summary>
public sealed class KVR_MainMenuController : Component
{
    protected override void OnEnable() => Here.Hub?.MainMenuStarted();

    protected override void OnDisable() => Here.Hub?.MainMenuClosed();
}
