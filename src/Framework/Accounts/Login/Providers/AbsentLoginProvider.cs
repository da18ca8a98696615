namespace quillmoor.loginmanager.runtime;

/// <summary>A way to sign in whose service does not exist here: it refuses, and says why.</summary>
public abstract class AbsentLoginProvider(string name, string needs, string absent) : IKVR_LoginProvider
{
    public string ProviderName => name;
    public bool IsInitialized => false;
    public bool IsSupported => false;

    public Task<KVR_LoginResult> InitializeAsync()
    {
        DebugKVR.LogError(needs, KVR_LoginConstants.LOG_CATEGORY);
        return Refuse(needs);
    }

    public Task<KVR_LoginResult> SignInAsync() => InitializeAsync();

    public Task<KVR_LoginResult> SignOutAsync() => Refuse(absent);

    public Task<KVR_LoginResult> RefreshTokenAsync() => Refuse(absent);

    public Task UnlinkAsync() => Task.CompletedTask;

    public bool IsTokenValid() => false;

    static Task<KVR_LoginResult> Refuse(string why) =>
        Task.FromResult(KVR_LoginResult.Failure(why, KVR_LoginError.ProviderNotSupported));
}

/// <summary>The phone maker's game centre.</summary>
public sealed class KVR_IosGamesAuthProvider()
    : AbsentLoginProvider(
        KVR_LoginConstants.PROVIDER_IOS_GAMES,
        "Game centre sign-in is only supported on iOS with the game centre package installed",
        "The game centre is not available"
    );

/// <summary>The platform of a VR headset.</summary>
public sealed class KVR_VrPlatformAuthProvider()
    : AbsentLoginProvider(
        KVR_LoginConstants.PROVIDER_VR_PLATFORM,
        "VR platform sign-in needs the platform's SDK installed and a supported platform",
        "The VR platform's SDK is not available"
    );
