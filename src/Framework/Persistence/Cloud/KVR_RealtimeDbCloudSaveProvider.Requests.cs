namespace Duskline.Framework;

/// <summary>The requests themselves, and what their answers mean.</summary>
public sealed partial class KVR_RealtimeDbCloudSaveProvider
{
    public Task SendPlayerPrefDataToCloud(
        string userId,
        string playerPrefData,
        List<string>? data,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    )
    {
        var document = new RealtimeDbSaveData
        {
            PlayerPrefData = playerPrefData,
            AdditionalData = data ?? [],
            LastModified = PlayerPrefsKVR.NumberOfNextCopy(userId),
        };
        return Send("save", userId, Json.Write(document), document.LastModified, onFailed, () =>
        {
            Say($"Data saved successfully to RealtimeDb for user: {userId}");
            onComplete?.Invoke();
        });
    }

    public Task SendJsonDataToCloud(
        string userId,
        string jsonData,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    )
    {
        var document = new RealtimeDbJsonSaveData
        {
            SaveData = jsonData,
            LastModified = PlayerPrefsKVR.NumberOfNextCopy(userId),
        };
        return Send("JSON save", userId, Json.Write(document), document.LastModified, onFailed, () =>
        {
            Say($"JSON data saved successfully to RealtimeDb for user: {userId}");
            onComplete?.Invoke();
        });
    }

    public async Task<(List<string>, string)> GetPlayerPrefDataFromCloud(
        string userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    )
    {
        (List<string>, string) result = ([], "");
        await Request("load", userId, WebMethod.Get, null, onFailed, answer =>
        {
            var body = answer.Text;
            if (body is "" or "null")
            {
                Warn($"No data found in RealtimeDb for user: {userId}", onFailed);
                return;
            }
            var document = Json.Read<RealtimeDbSaveData>(body);
            if (string.IsNullOrEmpty(document.PlayerPrefData))
            {
                Warn("RealtimeDb data is empty or invalid", onFailed);
                return;
            }
            var entries = EntriesOf(document.PlayerPrefData);
            if (entries is null)
            {
                Warn("PlayerPrefs data parsing failed or empty", onFailed);
                return;
            }
            if (
                !PlayerPrefsKVR.Restore(
                    userId,
                    document.LastModified,
                    () => PlayerPrefsKVR.ImportValues(entries, replaceAll: false)
                )
            )
            {
                Warn(ForeignCopy, onFailed);
                return;
            }
            Say($"PlayerPrefs loaded from RealtimeDb successfully for user: {userId}");
            result = (document.AdditionalData ?? [], document.PlayerPrefData);
            onComplete?.Invoke();
        });
        return result;
    }

    public async Task<string> GetJsonDataFromCloud(
        string userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    )
    {
        var result = "";
        await Request("JSON load", userId, WebMethod.Get, null, onFailed, answer =>
        {
            var body = answer.Text;
            if (body is "" or "null")
            {
                Warn($"No JSON data found in RealtimeDb for user: {userId}", onFailed);
                return;
            }
            var document = Json.Read<RealtimeDbJsonSaveData>(body);
            var text = document.SaveData;
            if (string.IsNullOrEmpty(text))
            {
                Warn("RealtimeDb JSON data is empty or invalid", onFailed);
                return;
            }
            if (
                !PlayerPrefsKVR.Restore(
                    userId,
                    document.LastModified,
                    () => PlayerPrefsKVR.ImportStoreText(text)
                )
            )
            {
                Warn(ForeignCopy, onFailed);
                return;
            }
            Say($"JSON data loaded from RealtimeDb successfully for user: {userId}");
            result = text;
            onComplete?.Invoke();
        });
        return result;
    }

    const int PreconditionFailed = 412;
    const int MostBytes = 32 << 20;
    const string ForeignCopy = "The copy cannot be read on this install; nothing was changed.";

    /// <summary>Null when the lists do not belong together.</summary>
    static Dictionary<string, string>? EntriesOf(string playerPrefData)
    {
        try
        {
            return Json.Read<RealtimeDbPrefsJson>(playerPrefData).ToEntries();
        }
        catch (System.Text.Json.JsonException)
        {
            return null;
        }
    }

    /// <summary>
    /// Asks the service for the signed-in player's own document. Either <paramref name="use"/> gets the
    /// answer, or the caller hears why there is none.
    /// </summary>
    /// <param name="changed">Called if the copy isn't the one of <paramref name="onlyTag"/> any more.</param>
    static async Task Request(
        string what,
        string userId,
        WebMethod method,
        string? body,
        Action<string>? onFailed,
        Action<WebCall> use,
        string? onlyTag = null,
        Action? changed = null
    )
    {
        try
        {
            if (AddressOf(userId, onFailed) is not { } address)
                return;
            var session = CloudSession.Current;
            if (!session.Alive() || !await session.EnsureValidTokenAsync() || session.UserId != userId)
            {
                Fail("This user is not signed in.", onFailed);
                return;
            }
            var request = new WebRequest(address, method)
            {
                TimeOut = REQUEST_TIMEOUT,
                MostBytes = MostBytes,
                // Another server would get his token and all that he owns, and "moved" is not "saved".
                FollowsRedirects = false,
            };
            request.Headers["Authorization"] = $"Bearer {session.GetAccessToken()}";
            if (onlyTag is not null)
                request.Headers[onlyTag == None ? "If-None-Match" : "If-Match"] = onlyTag;
            if (body is not null)
            {
                request.Text = body;
                request.Headers["Content-Type"] = "application/json";
            }
            var answer = await Web.Send(request);
            if (answer.Succeeded)
                use(answer);
            else if (answer.Status == PreconditionFailed && changed is not null)
                changed();
            else
                Fail($"RealtimeDb {what} failed: {answer.Error} - {answer.Text}", onFailed);
        }
        catch (Exception e)
        {
            DebugKVR.LogError($"Error during RealtimeDb {what}: {e.Message}", Category);
            onFailed?.Invoke(e.Message);
        }
    }

    static string? AddressOf(string userId, Action<string>? onFailed)
    {
        var problem =
            RealtimeDbDatabaseUrl == "" ? "RealtimeDb Database URL not configured"
            : ProjectName == "" ? "Project Name not configured in KVR_SecurityConfig!"
            // The session's token travels along.
            : !Web.IsPrivate(RealtimeDbDatabaseUrl) ? "RealtimeDb Database URL must begin with https"
            : null;
        if (problem is not null)
        {
            Fail(problem, onFailed);
            return null;
        }
        // Escaped: a name like "a/../b" must not reach another player's document.
        return $"{RealtimeDbDatabaseUrl}/{Uri.EscapeDataString(ProjectName)}/{Uri.EscapeDataString(userId)}.json";
    }
}
