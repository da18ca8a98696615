namespace Duskline.Framework;

/// <summary>Writes the start-up's stages to the log, under "Initialization".</summary>
public sealed class KVR_EngineInitLogger : KVR_IInitLogger
{
    internal const string Category = "Initialization";

    public void LogStepStarted(string id) => LogInfo($"Starting step: {id}");

    public void LogStepSucceeded(string id, long durationMs) =>
        LogInfo($"Step succeeded: {id} ({durationMs}ms)");

    public void LogStepFailed(string id, Exception? error, long durationMs)
    {
        var reason = string.IsNullOrEmpty(error?.Message) ? "Unknown error" : error.Message;
        LogError($"Step failed: {id} ({durationMs}ms) - {reason}", error);
    }

    public void LogStepSkipped(string id, long durationMs) =>
        LogWarning($"Step skipped: {id} ({durationMs}ms)");

    public void LogStepTimeout(string id, long durationMs) =>
        LogError($"Step timeout: {id} ({durationMs}ms)", null);

    public void LogStepCancelled(string id, long durationMs) =>
        LogWarning($"Step cancelled: {id} ({durationMs}ms)");

    public void LogInitializationStarted(int totalSteps) =>
        LogInfo($"Initialization started with {totalSteps} steps");

    public void LogInitializationCompleted(int totalSteps, int succeeded, int failed, long totalDurationMs)
    {
        if (failed > 0)
            LogWarning(
                $"Initialization completed with errors: {succeeded} succeeded, {failed} failed "
                    + $"({totalSteps} total) in {totalDurationMs}ms"
            );
        else
            LogInfo(
                $"Initialization completed successfully: {succeeded}/{totalSteps} steps in {totalDurationMs}ms"
            );
    }

    public void LogInfo(string message) => DebugKVR.Log(message, Category);

    public void LogWarning(string message) => DebugKVR.LogWarning(message, Category);

    public void LogError(string message, Exception? error)
    {
        DebugKVR.LogError(message, Category);
        if (error is not null)
            DebugKVR.LogError($"Exception: {error}", Category);
    }
}
