namespace Duskline.Framework;

/// <summary>Lets scenes switch all marks at the screen's edge on and off.</summary>
public sealed class KVR_OffScreenIndicatorBridge : Component
{
    public void SetIndicatorStatusAsGlobal(bool value) =>
        KVR_OffScreenIndicatorManager.Instance.OrNull()?.SetEnableIndicator(value);
}
