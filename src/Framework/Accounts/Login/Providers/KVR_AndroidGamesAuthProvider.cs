namespace quillmoor.loginmanager.runtime;

/// <summary>
/// The game services of Android phones. Their SDK is no part of this game, so nobody can come this way; what needs our
/// own server only does work.
/// </summary>
public sealed class KVR_AndroidGamesAuthProvider()
    : ServiceLoginProvider(KVR_LoginConstants.PROVIDER_ANDROID_GAMES)
{
    public override bool IsSupported => OperatingSystem.IsAndroid();

    public override Task<KVR_LoginResult> InitializeAsync() =>
        Refuse(
            IsSupported
                ? "The SDK of the Android game services is not installed"
                : "The Android game services are only supported on Android",
            KVR_LoginError.ProviderNotSupported
        );

    public override Task<KVR_LoginResult> SignInAsync() => InitializeAsync();

    public Task<KVR_LoginResult> LinkWithAndroidGamesAsync() => InitializeAsync();

    public override Task UnlinkAsync() => UnlinkFromService();
}
