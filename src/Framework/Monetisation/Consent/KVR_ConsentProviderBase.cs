namespace Duskline.Framework;

/// <summary>
/// Somebody else's form in which the player answers. Nothing in it may block, and a service that isn't there
/// is an answer of false, no exception.
/// </summary>
public abstract class KVR_ConsentProviderBase
{
    /// <summary>Called when a form may be visible, and when it has gone.</summary>
    public Action? OnConsentUiDisplayed { get; set; }
    public Action? OnConsentUiClosed { get; set; }

    public abstract string LogCategory { get; }

    /// <summary>Asks whatever has to be asked. True when that came to an end.</summary>
    public abstract Task<bool> InitializeAsync(CancellationToken token);

    public abstract bool CanRequestAds { get; }

    /// <summary>The player is somewhere where he has to be asked.</summary>
    public abstract bool IsConsentRequired { get; }

    /// <summary>Lets the player change his mind.</summary>
    public abstract void ShowPrivacyOptions();

    public virtual void ResetConsent() { }

    protected static KVR_DataUsageConfig? Config => KVR_DataUsageConfig.Instance;
    protected static int TimeoutSeconds => Config?.TimeoutSeconds ?? 1;

    /// <summary>False when it takes too long or is cancelled.</summary>
    /// <param name="isDone">Asked ten times a second.</param>
    /// <param name="isReading">While the player reads, no time counts, and it begins anew afterwards.</param>
    /// <param name="token">Ends the wait.</param>
    protected internal static async Task<bool> WaitFor(
        Func<bool> isDone,
        Func<bool>? isReading,
        CancellationToken token
    )
    {
        var clock = World.Clock;
        double begin = clock.UnscaledNow;
        while (!isDone())
        {
            if (isReading?.Invoke() == true)
                begin = clock.UnscaledNow;
            else if (clock.UnscaledNow - begin >= TimeoutSeconds)
                return false;
            try
            {
                await Task.Delay(TimeSpan.FromMilliseconds(100), clock, token);
            }
            catch (OperationCanceledException)
            {
                return false;
            }
        }
        return true;
    }

    protected void Log(string message) => DebugKVR.Log(message, LogCategory);

    protected void LogWarning(string message) => DebugKVR.LogWarning(message, LogCategory);

    protected void LogError(string message) => DebugKVR.LogError(message, LogCategory);

    protected void LogException(Exception error) => DebugKVR.LogException(error, LogCategory);
}
