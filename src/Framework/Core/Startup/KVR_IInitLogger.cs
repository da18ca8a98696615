namespace Duskline.Framework;

/// <summary>Hears every stage of the start-up.</summary>
public interface KVR_IInitLogger
{
    void LogStepStarted(string id);
    void LogStepSucceeded(string id, long durationMs);
    void LogStepFailed(string id, Exception? error, long durationMs);
    void LogStepSkipped(string id, long durationMs);
    void LogStepTimeout(string id, long durationMs);
    void LogStepCancelled(string id, long durationMs);
    void LogInitializationStarted(int totalSteps);
    void LogInitializationCompleted(int totalSteps, int succeeded, int failed, long totalDurationMs);
    void LogInfo(string message);
    void LogWarning(string message);
    void LogError(string message, Exception? error);
}
