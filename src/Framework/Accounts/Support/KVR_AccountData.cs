namespace quillmoor.support.runtime;

/// <summary>A line of the account screen.</summary>
public sealed class KVR_AccountData
{
    public enum KVR_AccountType
    {
        AndroidAccount,
        Social,
        AndroidGames,
        IosAccount,
        GameStore,
        VrPlatform,
    }

    public KVR_AccountType Platform;

    /// <summary>Also after he has signed out.</summary>
    public string Username = "";
    public Sprite? Logo;

    [State]
    public bool LoggedIn;

    // Each with the line's number.
    public SceneEvent<int> TryToLoginEvent = new();
    public SceneEvent<int> LoginSuccessEvent = new();
    public SceneEvent<int> LoginFailedEvent = new();
    public SceneEvent<int> LogOutEvent = new();

    /// <summary>Part of stored keys: another text here would sign everybody out.</summary>
    internal string TypeName =>
        Platform == KVR_AccountType.VrPlatform
            ? KVR_LoginConstants.PROVIDER_VR_PLATFORM
            : Platform.ToString();
}
