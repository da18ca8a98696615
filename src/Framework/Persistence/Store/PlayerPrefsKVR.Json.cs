namespace Duskline.Framework;

/// <summary>The one-file store and when it is written at once.</summary>
public static partial class PlayerPrefsKVR
{
    static JsonStore? json;

    /// <summary>Takes the other's place while the player's keys are out of reach.</summary>
    static JsonStore? forThisRun;

    static JsonStore Json => forThisRun ?? (json ??= OpenStore());

    static JsonStore OpenStore() =>
        new(
            entryOf: typed => StorageKey(ExtractKey(typed)),
            opens: stored => !UseEncryption || Reveal(stored) is not null,
            onDamage: ForgetCopies,
            keepKeys: KeepKeys
        );

    /// <summary>
    /// What was set in the last moments must not be lost when the game ends or leaves the screen.
    /// </summary>
    [LoadHook(When.BeforeFirstScene)]
    static void InitOnLoad()
    {
        UseArrived();
        // The settings may have lost what the copy with a service still has.
        if (WasProgressDamaged)
            ForgetCopies();
        // After the last callback: some packages save when they are switched off.
        World.Current.On(Phase.Closing, () => json?.SaveAtTheEnd());
        var home = World.New("[PlayerPrefsKVR]");
        home.Add<FocusWatch>();
        home.SurviveLoads();
    }

    sealed class FocusWatch : Component
    {
        protected override void OnFocus(bool focused)
        {
            if (!focused)
                json?.Save();
        }
    }
}
