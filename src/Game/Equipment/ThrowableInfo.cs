using quillmoor.uimanager.runtime;

namespace Duskline.Game;

/// <summary>One kind of grenade the player holds, and its button.</summary>
public sealed class ThrowableInfo(SpawnableItem item, KVR_UIElement? ui)
{
    public SpawnableItem Item = item;
    public KVR_UIElement? UI = ui;
}
