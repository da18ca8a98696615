namespace Duskline.Framework;

/// <summary>
/// Keeps one document per player in a realtime database that speaks HTTP: PUT, GET and DELETE.
/// </summary>
/// <param name="onlyTag">Saves only over the copy that the service has marked so; "*" only where there is none. Else
/// the player is asked.</param>
public sealed partial class KVR_RealtimeDbCloudSaveProvider(string? onlyTag) : IKVR_CloudSaveProvider
{
    const string Category = "RealtimeDb";
    const int REQUEST_TIMEOUT = 30;
    const string None = "*";

    public KVR_RealtimeDbCloudSaveProvider()
        : this(null) { }

    static KVR_SecurityConfig? securityConfig => KVR_ConfigUtility.LoadConfig<KVR_SecurityConfig>();

    static bool IsJsonMode => securityConfig is { SaveJson: true };

    static string RealtimeDbDatabaseUrl => (securityConfig?.RealtimeDbDatabaseUrl ?? "").TrimEnd('/');

    static string ProjectName => securityConfig?.ProjectName ?? "";

    public void SaveDataForCloud(
        string userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) =>
        Begin(
            "saving data to",
            userId,
            onStart,
            onFailed,
            () =>
            {
                if (IsJsonMode)
                {
                    // An empty document would replace the good one.
                    if (ConvertJsonToString() is { } texts)
                        _ = SendJsonDataToCloud(userId, texts[0], null, onComplete, onFailed);
                    else
                        onFailed?.Invoke(NothingToSave);
                    return;
                }
                var entries = PlayerPrefsKVR.ExportValues();
                if (entries.Count == 0)
                {
                    Fail(NothingToSave, onFailed);
                    return;
                }
                var text = Json.Write(new RealtimeDbSerializableDictionary(entries));
                _ = SendPlayerPrefDataToCloud(userId, text, null, null, onComplete, onFailed);
            }
        );

    public void LoadDataFromCloud(
        string userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) =>
        Begin(
            "loading data from",
            userId,
            onStart,
            onFailed,
            () =>
            {
                if (IsJsonMode)
                    _ = GetJsonDataFromCloud(userId, null, onComplete, onFailed);
                else
                    _ = GetPlayerPrefDataFromCloud(userId, null, onComplete, onFailed);
            }
        );

    public void DeleteDataFromCloud(
        string userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) =>
        Begin(
            "deleting data from",
            userId,
            onStart,
            onFailed,
            () =>
                _ = Request(
                    "delete",
                    userId,
                    WebMethod.Delete,
                    null,
                    onFailed,
                    _ =>
                    {
                        Say($"Data deleted successfully from RealtimeDb for user: {userId}");
                        PlayerPrefsKVR.ForgetCopies();
                        onComplete?.Invoke();
                    }
                )
        );

    static void Begin(string what, string userId, Action? onStart, Action<string>? onFailed, Action work)
    {
        onStart?.Invoke();
        if (string.IsNullOrEmpty(userId))
        {
            Fail("User ID cannot be null or empty", onFailed);
            return;
        }
        try
        {
            work();
        }
        catch (Exception e)
        {
            DebugKVR.LogError($"Error {what} RealtimeDb: {e.Message}", Category);
            onFailed?.Invoke(e.Message);
        }
    }

    const string NothingToSave = "playerprefs_kvr.json not found. No data to save.";

    /// <summary>All values of the one-file store as one text; null when there are none.</summary>
    public List<string>? ConvertJsonToString()
    {
        if (PlayerPrefsKVR.ExportStoreText() is { } text)
            return [text];
        DebugKVR.LogWarning(NothingToSave, Category);
        return null;
    }

    static void Say(string line) => DebugKVR.Log(line, Category);

    static void Fail(string reason, Action<string>? onFailed)
    {
        DebugKVR.LogError(reason, Category);
        onFailed?.Invoke(reason);
    }

    static void Warn(string reason, Action<string>? onFailed)
    {
        DebugKVR.LogWarning(reason, Category);
        onFailed?.Invoke(reason);
    }
}
