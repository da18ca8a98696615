namespace Duskline.Framework;

/// <summary>Copies of the player's progress with a service.</summary>
public static partial class PlayerPrefsKVR
{
    const string UnsupportedCloudProviderMessage =
        "No supported cloud save provider enabled. Enable RealtimeDb.";
    const string SyncedUserKey = "kvr_synced_user";

    static int wasDeprecationLogged;

    public static void SaveDataForCloud(
        string? userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => Ask(userId, onStart, onComplete, onFailed, (provider, id, done, failed) =>
        provider.SaveDataForCloud(id, null, done, failed)
    );

    public static void LoadDataFromCloud(
        string? userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => Ask(userId, onStart, onComplete, onFailed, (provider, id, done, failed) =>
        provider.LoadDataFromCloud(id, null, done, failed)
    );

    public static void DeleteDataFromCloud(
        string? userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => Ask(userId, onStart, onComplete, onFailed, (provider, id, done, failed) =>
        provider.DeleteDataFromCloud(id, null, done, failed)
    );

    /// <summary>
    /// Whether this install has saved to or loaded from this user's copy before. If not, an automatic save
    /// could replace years of progress with a fresh start: ask the player first.
    /// </summary>
    public static bool HasSyncedWithCloud(string userId) =>
        GetString(SyncedUserKey, "") == userId && userId != "";

    internal static void RememberSync(string userId) => SetString(SyncedUserKey, userId);

    static void Ask(
        string? userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed,
        Action<IKVR_CloudSaveProvider, string, Action, Action<string>> call
    )
    {
        var answers = new CloudOperationCallbacks(onStart, onComplete, onFailed);
        answers.Start();
        if (Settings is not { } settings)
            Refuse(DebugKVR.LogError, "Security Config not found.");
        else if (!settings.CloudSave)
            Refuse(DebugKVR.Log, "Cloud Save is not enabled in Security Config.");
        else if (string.IsNullOrWhiteSpace(userId))
            Refuse(DebugKVR.LogError, "User ID cannot be null or empty.");
        else if (ResolveCloudSaveProvider(settings) is not { } provider)
            Refuse(DebugKVR.LogWarning, UnsupportedCloudProviderMessage);
        else
            call(provider, userId, answers.Complete, answers.Fail);

        void Refuse(Action<string, string, EngineObject?> log, string reason)
        {
            log(reason, Category, null);
            answers.Fail(reason);
        }
    }

    static IKVR_CloudSaveProvider? ResolveCloudSaveProvider(KVR_SecurityConfig settings)
    {
        if (settings.ObjectStoreCloud && Interlocked.Exchange(ref wasDeprecationLogged, 1) == 0)
            DebugKVR.LogWarning(
                "ObjectStore Cloud provider is deprecated and runtime-disabled for security. "
                    + "RealtimeDb will be used if enabled.",
                Category
            );
        return settings.RealtimeDb ? new KVR_RealtimeDbCloudSaveProvider() : null;
    }
}
