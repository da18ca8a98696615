namespace Duskline.Framework;

/// <summary>
/// A service that keeps a copy of the player's progress. Every operation ends in one of the last two calls.
/// </summary>
public interface IKVR_CloudSaveProvider
{
    void SaveDataForCloud(string userId, Action? onStart, Action? onComplete, Action<string>? onFailed);
    void LoadDataFromCloud(string userId, Action? onStart, Action? onComplete, Action<string>? onFailed);
    void DeleteDataFromCloud(string userId, Action? onStart, Action? onComplete, Action<string>? onFailed);

    Task SendPlayerPrefDataToCloud(
        string userId,
        string playerPrefData,
        List<string>? data,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    );
    Task SendJsonDataToCloud(
        string userId,
        string jsonData,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    );
    Task<(List<string>, string)> GetPlayerPrefDataFromCloud(
        string userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    );
    Task<string> GetJsonDataFromCloud(
        string userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    );
    List<string>? ConvertJsonToString();
}

/// <summary>Who is signed in. The login package answers through <see cref="CloudSession.Current"/>.</summary>
public interface ICloudSession
{
    string UserId { get; }

    /// <summary>Whether the session is still good; signs nobody in.</summary>
    Task<bool> EnsureValidTokenAsync();

    string GetAccessToken();
}

/// <summary>Who is signed in to the cloud.</summary>
public static class CloudSession
{
    /// <summary>Null while no login package is there: then nobody is signed in.</summary>
    public static ICloudSession? Current { get; set; }

    [OnReset]
    static void Forget() => Current = null;
}
