namespace Duskline.Framework;

/// <summary>A retired service: every operation says that it is switched off.</summary>
public sealed class KVR_ObjectStoreCloudSaveProvider : IKVR_CloudSaveProvider
{
    public const string DisabledMessage =
        "ObjectStore Cloud provider is disabled for security. Use RealtimeDb.";

    static KVR_SecurityConfig? securityConfig => KVR_ConfigUtility.LoadConfig<KVR_SecurityConfig>();

    public string ProjectName => securityConfig?.ProjectName ?? "";
    public string ServiceAccountKeyFileName => "";

    static void ReportDisabled(Action<string>? onFailed)
    {
        DebugKVR.LogWarning(DisabledMessage, "Cloud");
        onFailed?.Invoke(DisabledMessage);
    }

    static Task<T> ReportDisabled<T>(Action<string>? onFailed, T nothing)
    {
        ReportDisabled(onFailed);
        return Task.FromResult(nothing);
    }

    public void SaveDataForCloud(
        string userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => ReportDisabled(onFailed);

    public void LoadDataFromCloud(
        string userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => ReportDisabled(onFailed);

    public void DeleteDataFromCloud(
        string userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => ReportDisabled(onFailed);

    public Task SendPlayerPrefDataToCloud(
        string userId,
        string playerPrefData,
        List<string>? data,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => ReportDisabled(onFailed, 0);

    public Task SendJsonDataToCloud(
        string userId,
        string jsonData,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => ReportDisabled(onFailed, 0);

    public Task<(List<string>, string)> GetPlayerPrefDataFromCloud(
        string userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => ReportDisabled(onFailed, (new List<string>(), ""));

    public Task<string> GetJsonDataFromCloud(
        string userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => ReportDisabled(onFailed, "");

    public List<string>? ConvertJsonToString()
    {
        ReportDisabled(null);
        return null;
    }
}
