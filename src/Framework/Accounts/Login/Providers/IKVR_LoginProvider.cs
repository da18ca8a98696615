namespace quillmoor.loginmanager.runtime;

/// <summary>
/// One way to sign in. Failures come back as results; a task that ends in an error is a mistake in the
/// provider.
/// </summary>
public interface IKVR_LoginProvider
{
    /// <summary>Fixed, and part of every session that comes from here.</summary>
    string ProviderName { get; }
    bool IsInitialized { get; }

    /// <summary>Whether it can work on this machine.</summary>
    bool IsSupported { get; }
    Task<KVR_LoginResult> InitializeAsync();

    /// <summary>Without a session in its success, one may still come by the login's events.</summary>
    Task<KVR_LoginResult> SignInAsync();
    Task<KVR_LoginResult> SignOutAsync();
    Task<KVR_LoginResult> RefreshTokenAsync();
    Task UnlinkAsync();

    /// <summary>Whether signing in now would need nothing from the player.</summary>
    bool IsTokenValid();
}
