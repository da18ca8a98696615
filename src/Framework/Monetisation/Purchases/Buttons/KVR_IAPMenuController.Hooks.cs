namespace Duskline.Framework;

/// <summary>For scenes that ask for new prices; they come by themselves.</summary>
public sealed partial class KVR_IAPMenuController
{
    public void RefreshIAPMenu() { }
}
