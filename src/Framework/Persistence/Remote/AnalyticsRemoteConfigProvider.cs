/*
 * Starts the remote value service, waits a limited time until it is ready, and then reads values
 * from it by name. A wait that runs out is logged and swallowed, so the caller goes on to fetch;
 * other exceptions are logged and passed on to it. FetchRemoteConfigs doesn't wait or look at
 * readiness itself, so Initialize has to come first.
 */
namespace Duskline.Framework;

/// <summary>Values from the service that also takes the game's analytics.</summary>
public sealed class AnalyticsRemoteConfigProvider : IRemoteConfigProvider
{
    const int POLL_INTERVAL_MS = 100;
    const string Category = "KVR_RemoteManager";
    const string Service = RemoteValueService.Name;

    public string ProviderName => nameof(KVR_MyValues.MYProvider.Analytics);

    /// <summary>A service that is late is no failure: the local values hold.</summary>
    public async Task Initialize()
    {
        try
        {
            RemoteValueService.Initialize();
            await WaitForRemoteConfigsReady();
            DebugKVR.Log($"{Service} Remote Configs are ready.", Category);
        }
        catch (TimeoutException e)
        {
            DebugKVR.LogWarning(
                $"{Service} Remote Configs initialization timed out. Using default values. Details: {e.Message}",
                Category
            );
        }
        catch (Exception e)
        {
            DebugKVR.LogError($"{Service} Remote Config initialization failed: {e.Message}", Category);
            throw;
        }
    }

    static async Task WaitForRemoteConfigsReady()
    {
        // Without a config the wait is 5 seconds.
        int seconds = KVR_RemoteManagerConfig.Instance?.remotevaluesFetchTimeOut ?? 5;
        // 5 seconds give 5 * 1000 / 100 = 50 attempts. The count bounds the loop beside the timer,
        // and whichever runs out first ends the wait. With 0 seconds the first pass throws, unless
        // the service is ready already.
        int limit = seconds * 1000 / POLL_INTERVAL_MS;
        using var timeIsUp = new CancellationTokenSource(TimeSpan.FromSeconds(seconds), World.Clock);
        for (int attempt = 0; !RemoteValueService.IsReady; attempt++)
        {
            if (timeIsUp.IsCancellationRequested)
                throw new TimeoutException(
                    $"{Service} Remote Configs did not become ready within {seconds} seconds."
                );
            if (attempt == limit)
                throw new TimeoutException(
                    $"{Service} Remote Configs initialization exceeded maximum attempts ({limit})."
                );
            DebugKVR.Log(
                $"Waiting for {Service} Remote Configs... (Attempt {attempt + 1}/{limit})",
                Category
            );
            try
            {
                await Task.Delay(TimeSpan.FromMilliseconds(POLL_INTERVAL_MS), World.Clock, timeIsUp.Token);
            }
            catch (OperationCanceledException)
            {
                // The timer can run out in the middle of a delay. Turned into a TimeoutException,
                // this reaches the mild branch of Initialize and not the one that rethrows.
                throw new TimeoutException(
                    $"{Service} Remote Configs initialization timed out after {seconds} seconds."
                );
            }
        }
    }

    /// <summary>
    /// Runs to its end before it returns, and leaves the entries in keys unchanged. A key whose
    /// read throws is missing from the answer, which the manager takes as "keep the local value".
    /// </summary>
    public Task<List<KVR_MyValues>> FetchRemoteConfigs(List<KVR_MyValues> keys)
    {
        var answer = new List<KVR_MyValues>();
        foreach (var key in keys)
            try
            {
                var value = RemoteValueService.GetText(key.Name ?? "", key.Value ?? "");
                // Type isn't filled in: the manager matches answers by name and converts them by
                // the type of its own entry.
                answer.Add(new() { Name = key.Name, Value = value });
            }
            catch (Exception e)
            {
                // This one keeps its local value; the others still get theirs.
                Log.Error($"KVR_RemoteManager: {Service} Remote Config fetch failed: {e.Message}");
            }
        return Task.FromResult(answer);
    }
}
