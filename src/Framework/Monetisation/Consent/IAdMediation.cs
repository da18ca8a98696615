namespace Duskline.Framework;

/// <summary>
/// An ad network that asks the player itself. The consent gate looks for its class by name: a game without one
/// runs, too.
/// </summary>
public interface IAdMediation
{
    bool IsStarted { get; }

    /// <summary>He has agreed.</summary>
    bool HasUserConsent { get; }

    /// <summary>He is where he must be asked.</summary>
    bool IsGdprRegion { get; }

    /// <summary>With true for consent, and for such a region.</summary>
    event Action<bool, bool>? Started;

    /// <param name="whenClosed">With a word for what went wrong, or null.</param>
    void ShowForm(Action<string?> whenClosed);
}
