namespace quillmoor.loginmanager.runtime;

/// <summary>Which ways to sign in there are, how they look, and when copies go to the cloud.</summary>
public sealed class KVR_LoginConfig : KVR_Config
{
    public bool enableAnonymousAuth = true;
    public bool enableServicesAuth = true;
    public bool enableIosGamesAuth = true;
    public bool enableSocialAuth = true;
    public bool enableVrPlatformAuth = true;
    public bool enableAndroidGamesAuth = true;

    // Lines of the account window that no provider stands behind yet.
    public bool enableWebAuthentication = true;
    public bool enableGameStoreAuth = true;

    /// <summary>The game's name at the account server.</summary>
    public string webClientId = "";

    /// <summary>Where the browser brings the answer, on this machine. Port 0 takes any that is free.</summary>
    public string redirectUri = "http://127.0.0.1:8080/callback";

    /// <summary>The account window offers to save, load and delete the copy.</summary>
    public bool enableCloudSave = true;

    /// <summary>Copies also leave by themselves, at the moments below.</summary>
    public bool autoCloudSave = true;
    public bool SaveWhenApplicationFocusLost = true;
    public bool SaveOnLoadingScreen = true;

    public Sprite? anonymousIcon;
    public Sprite? servicesAuthIcon;
    public Sprite? iosGamesIcon;
    public Sprite? socialIcon;
    public Sprite? vrPlatformIcon;
    public Sprite? gameStoreIcon;
    public Sprite? androidGamesIcon;
    public Sprite? webIcon;
}
