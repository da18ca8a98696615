using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>
/// A window that code switches on and off. However late it loads, there is one while it is on, and none afterwards.
/// </summary>
public sealed class SwitchedWindow
{
    KVR_UIElement? window;
    bool isOn;

    /// <summary>Counts the switches: what was asked for before the last one comes too late.</summary>
    int turn;

    /// <returns>It was off, and comes.</returns>
    public bool Show(AssetRef<Template> template)
    {
        if (isOn || !template.IsSet || Here.Screens is not { } screens)
            return false;
        isOn = true;
        int mine = ++turn;
        screens.SpawnPopupWithAssetReference(
            template,
            null,
            came => window = came,
            isWanted: () => mine == turn
        );
        return true;
    }

    public void Hide()
    {
        isOn = false;
        turn++;
        window.OrNull()?.ForceClose();
        window = null;
    }
}
