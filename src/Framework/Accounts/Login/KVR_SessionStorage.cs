using System.Globalization;

namespace quillmoor.loginmanager.runtime;

/// <summary>Keeps the session from one start to the next, in the player's protected store.</summary>
public static class KVR_SessionStorage
{
    const string Category = KVR_LoginConstants.LOG_CATEGORY;

    public static void SaveSession(KVR_LoginSession? session)
    {
        if (session is null)
        {
            DebugKVR.LogWarning("Attempted to save null session", Category);
            return;
        }
        try
        {
            PlayerPrefsKVR.SetString(KVR_LoginConstants.SESSION_KEY, Json.Write(session));
            if (!string.IsNullOrEmpty(session.AccessToken))
                PlayerPrefsKVR.SetString(KVR_LoginConstants.TOKEN_KEY, session.AccessToken);
            PlayerPrefsKVR.SetString(KVR_LoginConstants.USER_ID_KEY, session.UserId);
            PlayerPrefsKVR.SetString(KVR_LoginConstants.PROVIDER_KEY, session.Provider);
            PlayerPrefsKVR.SetString(
                KVR_LoginConstants.EXPIRES_AT_KEY,
                session.ExpiresAt.ToString("O", CultureInfo.InvariantCulture)
            );
            DebugKVR.Log($"Session saved successfully for user: {session.UserId}", Category);
        }
        catch (Exception e)
        {
            DebugKVR.LogError($"Failed to save session: {e.Message}", Category);
        }
    }

    /// <summary>Null if there is none. One that has ended is deleted; one that can't be read stays.</summary>
    public static KVR_LoginSession? LoadSession()
    {
        try
        {
            var text = PlayerPrefsKVR.GetString(KVR_LoginConstants.SESSION_KEY, "");
            if (text == "")
            {
                DebugKVR.Log("No saved session found", Category);
                return null;
            }
            if (text == "null")
            {
                DebugKVR.LogWarning("Failed to deserialize session", Category);
                return null;
            }
            var session = Json.Read<KVR_LoginSession>(text);
            if (!session.IsValid)
            {
                DebugKVR.LogWarning("Loaded session is invalid or expired", Category);
                ClearSession();
                return null;
            }
            DebugKVR.Log($"Session loaded successfully for user: {session.UserId}", Category);
            return session;
        }
        catch (Exception e)
        {
            DebugKVR.LogError($"Failed to load session: {e.Message}", Category);
            return null;
        }
    }

    public static void ClearSession()
    {
        try
        {
            PlayerPrefsKVR.DeleteKey(KVR_LoginConstants.SESSION_KEY);
            PlayerPrefsKVR.DeleteKey(KVR_LoginConstants.TOKEN_KEY);
            PlayerPrefsKVR.DeleteKey(KVR_LoginConstants.USER_ID_KEY);
            PlayerPrefsKVR.DeleteKey(KVR_LoginConstants.PROVIDER_KEY);
            PlayerPrefsKVR.DeleteKey(KVR_LoginConstants.EXPIRES_AT_KEY);
            ObjectStore.ForgetKey();
            DebugKVR.Log("Session cleared", Category);
        }
        catch (Exception e)
        {
            DebugKVR.LogError($"Failed to clear session: {e.Message}", Category);
        }
    }

    public static bool HasSavedSession() => PlayerPrefsKVR.HasKey(KVR_LoginConstants.SESSION_KEY);

    public static string GetSavedUserId() => PlayerPrefsKVR.GetString(KVR_LoginConstants.USER_ID_KEY, "");

    public static string GetSavedProvider() => PlayerPrefsKVR.GetString(KVR_LoginConstants.PROVIDER_KEY, "");
}
