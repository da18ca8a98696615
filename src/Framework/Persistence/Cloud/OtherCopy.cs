namespace Duskline.Framework;

/// <summary>
/// The player's account holds progress that this install neither wrote nor read: it comes from another machine, or
/// from before his progress here was damaged. Nothing is saved there by itself until he has decided.
/// </summary>
/// <remarks>
/// Ask him once he is at home: with <see cref="OnFound"/>, or <see cref="Waiting"/> for what was found before.
/// "Load it" is <see cref="Load"/>, then the game has to start anew; "keep mine" is <see cref="KeepMine"/>. If either
/// fails, the next save by itself finds the copy again and asks again.
/// </remarks>
public sealed class OtherCopy
{
    /// <summary>Why a save by itself ends: no mistake, and nothing to tell the player beyond the question.</summary>
    public const string Reason = "The account holds progress from elsewhere; the player has to decide first.";

    static OtherCopy? found;

    /// <summary>On the main thread, at any moment of play.</summary>
    public static event Action? OnFound;

    /// <summary>Not decided yet, and the player it belongs to is signed in; else null.</summary>
    public static OtherCopy? Waiting => found?.UserId == CloudSession.Current.OrNull()?.UserId ? found : null;

    public string UserId { get; }

    /// <summary>By the clock of the machine that saved it.</summary>
    public DateTimeOffset SavedAt { get; }

    readonly long number;
    readonly string? tag;

    OtherCopy(string userId, long number, string? tag)
    {
        (UserId, this.number, this.tag) = (userId, number, tag);
        // The number comes from outside, and no date reaches beyond this.
        SavedAt = DateTimeOffset.FromUnixTimeSeconds(
            Math.Clamp(number, 0, DateTimeOffset.MaxValue.ToUnixTimeSeconds())
        );
    }

    [OnReset]
    static void Forget() => (found, OnFound) = (null, null);

    internal static void Ask(string userId, long number, string? tag)
    {
        found = new(userId, number, tag);
        OnFound.Raise();
    }

    /// <summary>By a button, he has saved, loaded or deleted it himself.</summary>
    internal static void Decided() => found = null;

    /// <summary>It takes the place of the progress here.</summary>
    public void Load(Action? onStart, Action? onComplete, Action<string>? onFailed) =>
        PlayerPrefsKVR.LoadDataFromCloud(UserId, onStart, onComplete, onFailed);

    /// <summary>The progress here takes its place, unless it has changed since: then he is asked again.</summary>
    public void KeepMine(Action? onStart, Action? onComplete, Action<string>? onFailed) =>
        PlayerPrefsKVR.ReplaceCopy(UserId, number, tag, onStart, onComplete, onFailed);
}
