namespace Duskline.Framework;

/// <summary>Stands on the template of the store's goods.</summary>
public sealed class KVR_IAPMenu : Component
{
    public KVR_UIElement? uiElement;
}
