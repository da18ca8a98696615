namespace quillmoor.loginmanager.runtime;

/// <summary>Tells everybody who signed in or out, and what went wrong.</summary>
public static class KVR_LoginEvents
{
    public static event Action<KVR_LoginSession?>? OnSignedIn;
    public static event Action? OnSignedOut;
    public static event Action<KVR_LoginError>? OnAuthenticationError;
    public static event Action<KVR_LoginSession?>? OnSessionRefreshed;

    /// <summary>After each sign-in, sign-out and renewal; null when nobody is signed in any more.</summary>
    public static event Action<KVR_LoginSession?>? OnSessionChanged;

    public static void TriggerSignedIn(KVR_LoginSession? session)
    {
        OnSignedIn.Raise(session);
        OnSessionChanged.Raise(session);
    }

    public static void TriggerSignedOut()
    {
        OnSignedOut.Raise();
        OnSessionChanged.Raise(null);
    }

    public static void TriggerAuthenticationError(KVR_LoginError error) => OnAuthenticationError.Raise(error);

    public static void TriggerSessionRefreshed(KVR_LoginSession? session)
    {
        OnSessionRefreshed.Raise(session);
        OnSessionChanged.Raise(session);
    }

    /// <summary>All of them lose all listeners.</summary>
    [OnReset]
    public static void ClearAll()
    {
        OnSignedIn = OnSessionRefreshed = OnSessionChanged = null;
        OnSignedOut = null;
        OnAuthenticationError = null;
    }
}
