namespace quillmoor.loginmanager.runtime;

/// <summary>Names and numbers that the whole login shares.</summary>
public static class KVR_LoginConstants
{
    public const string SESSION_KEY = "kvr_auth_session";
    public const string TOKEN_KEY = "kvr_auth_token";
    public const string USER_ID_KEY = "kvr_user_id";
    public const string PROVIDER_KEY = "kvr_auth_provider";
    public const string EXPIRES_AT_KEY = "kvr_auth_expires";

    // Part of stored sessions: another text here would sign every player out.
    public const string PROVIDER_ANONYMOUS = "Anonymous";
    public const string PROVIDER_SERVICES = "Account";
    public const string PROVIDER_IOS_ACCOUNT = "IosAccount";
    public const string PROVIDER_IOS_GAMES = "GameCentre";
    public const string PROVIDER_SOCIAL = "Social";
    public const string PROVIDER_VR_PLATFORM = "VR";
    public const string PROVIDER_ANDROID_ACCOUNT = "AndroidAccount";
    public const string PROVIDER_ANDROID_GAMES = "AndroidGames";
    public const string PROVIDER_WEB = "Web";
    public const string PROVIDER_GAME_STORE = "GameStore";

    public const int DEFAULT_SESSION_TIMEOUT_MINUTES = 60;
    public const int MAX_OFFLINE_SESSION_HOURS = 72;
    public const string LOG_CATEGORY = "Authentication";
}
