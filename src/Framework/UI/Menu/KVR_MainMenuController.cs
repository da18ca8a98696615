namespace quillmoor.uimanager.runtime;

/// <summary>Stands on the main menu and tells everybody when it comes and goes.</summary>
public sealed class KVR_MainMenuController : Component
{
    protected override void OnEnable() => KVR_GameSettings.Instance.OrNull()?.MainMenuStarted();

    protected override void OnDisable() => KVR_GameSettings.Instance.OrNull()?.MainMenuClosed();
}
