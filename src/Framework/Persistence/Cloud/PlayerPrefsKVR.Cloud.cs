/*
 * Carries the player's requests to save, load, replace or delete his copy to a cloud provider.
 * Each entry point gives its callbacks and a lambda to Ask, which checks the settings and the user
 * ID, finds the provider and only then runs the lambda. A refused request therefore leaves the
 * question held by OtherCopy as it was. What the player decides himself clears that question
 * before the provider is called; saves and look-ups that he didn't ask for reach the service only
 * while no question is waiting.
 */
namespace Duskline.Framework;

/// <summary>Copies of the player's progress with a service.</summary>
public static partial class PlayerPrefsKVR
{
    const string UnsupportedCloudProviderMessage =
        "No supported cloud save provider enabled. Enable RealtimeDb.";

    /// <summary>
    /// An int, since Interlocked.Exchange works on it: 0 until the deprecation warning is logged, 1
    /// from then on.
    /// </summary>
    static int wasDeprecationLogged;

    public static void SaveDataForCloud(
        string? userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => Ask(userId, onStart, onComplete, onFailed, (provider, id, done, failed) =>
        {
            OtherCopy.Decided();
            // The lambdas pass null for the start callback because Ask has already announced the
            // start.
            provider.SaveDataForCloud(id, null, done, failed);
        });

    /// <summary>
    /// For saves that the player didn't ask for. They replace only what this install knows; else it ends with
    /// <see cref="OtherCopy.Reason"/>, and <see cref="OtherCopy"/> says what to ask him.
    /// </summary>
    public static void SaveDataForCloudUnasked(
        string? userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => Ask(userId, onStart, onComplete, onFailed, (_, id, done, failed) =>
        {
            // While a question waits, nothing is sent, so the copy he has yet to decide about
            // can't be replaced by an unasked save.
            if (OtherCopy.Waiting is null)
                KVR_RealtimeDbCloudSaveProvider.SaveUnasked(id, done, failed);
            else
                failed(OtherCopy.Reason);
        });

    /// <summary>Changes nothing; <see cref="OtherCopy"/> says if there is something to ask the player.</summary>
    public static void LookForOtherCopy(string? userId) => Ask(userId, null, null, null, (_, id, done, failed) =>
        {
            // A question that already waits is the result this look-up is for, so it ends as done
            // and not as failed.
            if (OtherCopy.Waiting is null)
                KVR_RealtimeDbCloudSaveProvider.LookForOther(id, done, failed);
            else
                done();
        });

    /// <summary>Only if it is still the one that the player was asked about.</summary>
    internal static void ReplaceCopy(
        string userId,
        long number,
        string? tag,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => Ask(userId, onStart, onComplete, onFailed, (_, id, done, failed) =>
        {
            OtherCopy.Decided();
            // From here on this copy counts as known, and NumberOfNextCopy goes above it even if
            // the clock here is behind: with number 500 and a clock at 450 it returns 501.
            RememberSync(id, number);
            // The provider that Ask found was made without a tag, so a new one is made with the
            // tag of the copy he was asked about.
            new KVR_RealtimeDbCloudSaveProvider(tag).SaveDataForCloud(id, null, done, failed);
        });

    public static void LoadDataFromCloud(
        string? userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => Ask(userId, onStart, onComplete, onFailed, (provider, id, done, failed) =>
        {
            OtherCopy.Decided();
            provider.LoadDataFromCloud(id, null, done, failed);
        });

    public static void DeleteDataFromCloud(
        string? userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed
    ) => Ask(userId, onStart, onComplete, onFailed, (provider, id, done, failed) =>
        {
            OtherCopy.Decided();
            provider.DeleteDataFromCloud(id, null, done, failed);
        });

    static void Ask(
        string? userId,
        Action? onStart,
        Action? onComplete,
        Action<string>? onFailed,
        Action<IKVR_CloudSaveProvider, string, Action, Action<string>> call
    )
    {
        // The checks below run in order and the first that fails ends the request, so call gets a
        // user ID that isn't blank and a provider that isn't null.
        var answers = new CloudOperationCallbacks(onStart, onComplete, onFailed);
        // The last copy leaves as the window closes.
        World.FinishBeforeEnd(answers.Ended);
        // Comes before the checks, so a refused request is also announced as started before it
        // fails.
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

        // The caller picks the log level: a feature that is switched off is only noted, while a
        // missing config or user ID is an error.
        void Refuse(Action<string, string, EngineObject?> log, string reason)
        {
            log(reason, Category, null);
            answers.Fail(reason);
        }
    }

    static IKVR_CloudSaveProvider? ResolveCloudSaveProvider(KVR_SecurityConfig settings)
    {
        // Exchange returns the old value, so only the first caller sees 0 and logs. While
        // ObjectStoreCloud is off, the left side stops the test and the flag stays untouched.
        if (settings.ObjectStoreCloud && Interlocked.Exchange(ref wasDeprecationLogged, 1) == 0)
            DebugKVR.LogWarning(
                "ObjectStore Cloud provider is deprecated and runtime-disabled for security. "
                    + "RealtimeDb will be used if enabled.",
                Category
            );
        // RealtimeDb alone decides: with only ObjectStoreCloud on, the result is null and Ask
        // refuses the request.
        return settings.RealtimeDb ? new KVR_RealtimeDbCloudSaveProvider() : null;
    }
}
