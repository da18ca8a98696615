// Stand-ins for classes that are still being written, with what levels call of them.
// Whoever lands the real one deletes its line here in the same commit.
#pragma warning disable CS0067, CS0649, CA1822
namespace Duskline.Game
{
    public sealed class KVR_Ads : Component { public static KVR_Ads? Instance; public void ShowRewardedAd(string tag, Action? onSuccess, Action? onFail) => onFail?.Invoke(); }
}
