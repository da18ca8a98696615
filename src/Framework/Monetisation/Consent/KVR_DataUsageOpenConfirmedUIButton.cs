namespace Duskline.Framework;

/// <summary>For a button in the settings: lets the player see and change what he allows.</summary>
public sealed class KVR_DataUsageOpenConfirmedUIButton : Component
{
    public void ShowConfirmedUI() => KVR_DataUsage.OpenPrivacySettings();
}
