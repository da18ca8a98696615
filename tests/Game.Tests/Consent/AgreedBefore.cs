using System.Runtime.CompilerServices;
using Duskline.Framework;

namespace Duskline.Game.Tests;

static class AgreedBefore
{
    /// <summary>
    /// Every test here plays as somebody who has agreed to the privacy policy, or the question would wait.
    /// </summary>
    [ModuleInitializer]
    internal static void Agree() => TestHost.Prepare = () => KVR_DataUsage.SetUserConsent(UserResponse.Yes);
}
