using System.Globalization;
using System.Text;

namespace quillmoor.loginmanager.runtime;

/// <summary>
/// Lets the player in as a guest, without any account or network. He is known by a name that this machine
/// makes up and keeps; signing out gives that name up.
/// </summary>
public sealed class KVR_AnonymousAuthProvider : IKVR_LoginProvider
{
    const string Category = KVR_LoginConstants.LOG_CATEGORY;
    const string ANONYMOUS_USER_PREFIX = "anon_";
    internal const string ANONYMOUS_ID_KEY = "kvr_anonymous_user_id";
    internal const string CreatedKey = ANONYMOUS_ID_KEY + "_created";
    const string CannotRefresh = "Cannot refresh token: No user signed in";

    /// <summary>The guest's own session, also while an account is signed in beside it.</summary>
    internal KVR_LoginSession? _currentSession;

    public string ProviderName => KVR_LoginConstants.PROVIDER_ANONYMOUS;
    public bool IsInitialized { get; private set; }
    public bool IsSupported => true;

    static string DeviceId => Device.Id ?? "unknown";
    static DateTime UtcNow => World.Clock.GetUtcNow().UtcDateTime;

    static void Say(string line) => DebugKVR.Log(line, Category);

    static string Text(DateTime time) => time.ToString("O", CultureInfo.InvariantCulture);

    public Task<KVR_LoginResult> InitializeAsync()
    {
        if (IsInitialized)
        {
            DebugKVR.LogWarning("Anonymous Auth provider already initialized", Category);
            return Task.FromResult(KVR_LoginResult.Success());
        }
        Say("Initializing Anonymous Authentication provider");
        LoadSavedAnonymousSession();
        IsInitialized = true;
        if (_currentSession is { IsValid: true })
        {
            Say("Anonymous Authentication: Cached session restored successfully");
            return Task.FromResult(KVR_LoginResult.Success(_currentSession));
        }
        Say("Anonymous Authentication provider initialized successfully");
        return Task.FromResult(KVR_LoginResult.Success());
    }

    void LoadSavedAnonymousSession()
    {
        try
        {
            var id = PlayerPrefsKVR.GetString(ANONYMOUS_ID_KEY, "");
            var created = PlayerPrefsKVR.GetString(CreatedKey, "");
            if (id == "")
            {
                Say("No saved anonymous session found");
                return;
            }
            if (created == "")
            {
                Say($"Found anonymous ID without timestamp, will restore on sign-in: {id}");
                return;
            }
            var since = DateTime.Parse(
                created,
                CultureInfo.InvariantCulture,
                DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal
            );
            var end = since.AddHours(KVR_LoginConstants.MAX_OFFLINE_SESSION_HOURS);
            if (UtcNow < end)
            {
                _currentSession = SessionFor(id, end, Text(since));
                Say($"Anonymous Authentication: Loaded cached session for user {id}");
                return;
            }
            Say("Anonymous Authentication: Cached session expired, will create new session with existing ID");
            PlayerPrefsKVR.DeleteKey(CreatedKey);
        }
        catch (Exception e)
        {
            DebugKVR.LogWarning($"Failed to load saved anonymous session: {e.Message}", Category);
        }
    }

    public async Task<KVR_LoginResult> SignInAsync()
    {
        if (!IsInitialized && await InitializeAsync() is { IsFailure: true } failure)
            return failure;
        try
        {
            if (_currentSession is { IsValid: true })
            {
                Say("Anonymous Authentication: User already signed in with cached session");
                return KVR_LoginResult.Success(_currentSession);
            }
            var id = PlayerPrefsKVR.GetString(ANONYMOUS_ID_KEY, "");
            Say(
                id == ""
                    ? "Anonymous Authentication: Creating new anonymous session"
                    : "Anonymous Authentication: Restoring session with existing anonymous ID"
            );
            _currentSession = CreateAnonymousSessionWithId(id == "" ? NewId() : id);
            Say($"Anonymous Authentication: Sign in successful for user {_currentSession.UserId}");
            return KVR_LoginResult.Success(_currentSession);
        }
        catch (Exception e)
        {
            return Fail("sign in", e);
        }
    }

    static string NewId() =>
        $"{ANONYMOUS_USER_PREFIX}{DeviceId}_{UnixSeconds()}_{Guid.NewGuid().ToString("N")[..8]}";

    static string UnixSeconds() =>
        World.Clock.GetUtcNow().ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture);

    static KVR_LoginSession CreateAnonymousSessionWithId(string anonymousId)
    {
        var created = PlayerPrefsKVR.GetString(CreatedKey, "");
        if (created == "")
            PlayerPrefsKVR.SetString(CreatedKey, created = Text(UtcNow));
        PlayerPrefsKVR.SetString(ANONYMOUS_ID_KEY, anonymousId);
        var end = UtcNow.AddMinutes(KVR_LoginConstants.DEFAULT_SESSION_TIMEOUT_MINUTES);
        return SessionFor(anonymousId, end, created);
    }

    static KVR_LoginSession SessionFor(string anonymousId, DateTime end, string created)
    {
        var session = new KVR_LoginSession(
            anonymousId,
            KVR_LoginConstants.PROVIDER_ANONYMOUS,
            GenerateAnonymousToken(anonymousId),
            end
        );
        session.UserData["isAnonymous"] = true;
        session.UserData["deviceId"] = DeviceId;
        session.UserData["platform"] = Device.Platform;
        session.UserData["createdAt"] = created;
        return session;
    }

    /// <summary>No server knows it: it only says that somebody is there.</summary>
    static string GenerateAnonymousToken(string anonymousId) =>
        Convert.ToBase64String(Encoding.UTF8.GetBytes($"{anonymousId}:{UnixSeconds()}"));

    public Task<KVR_LoginResult> SignOutAsync()
    {
        Say("Signing out from Anonymous Authentication");
        try
        {
            if (_currentSession is null)
                DebugKVR.LogWarning("Anonymous Authentication: No user signed in", Category);
            else
            {
                PlayerPrefsKVR.DeleteKey(ANONYMOUS_ID_KEY);
                PlayerPrefsKVR.DeleteKey(CreatedKey);
                _currentSession = null;
                Say("Anonymous Authentication: Sign out successful");
            }
            return Task.FromResult(KVR_LoginResult.Success());
        }
        catch (Exception e)
        {
            return Task.FromResult(Fail("sign out", e));
        }
    }

    public Task<KVR_LoginResult> RefreshTokenAsync()
    {
        Say("Refreshing Anonymous Authentication token");
        if (_currentSession is null)
        {
            DebugKVR.LogError(CannotRefresh, Category);
            return Task.FromResult(
                KVR_LoginResult.Failure(CannotRefresh, KVR_LoginError.SessionValidationFailed)
            );
        }
        _currentSession.ExpiresAt = UtcNow.AddHours(1);
        Say("Anonymous Authentication: Token refresh successful");
        return Task.FromResult(KVR_LoginResult.Success(_currentSession));
    }

    public Task UnlinkAsync() => Task.CompletedTask;

    public bool IsTokenValid() => _currentSession is { IsValid: true };

    static KVR_LoginResult Fail(string what, Exception e)
    {
        DebugKVR.LogError($"Anonymous Authentication {what} failed: {e.Message}", Category);
        return KVR_LoginResult.FromException(e, KVR_LoginError.ServiceUnavailable);
    }
}
