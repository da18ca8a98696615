namespace Duskline.Framework;

/// <summary>
/// An adapter that also tells when a rewarded video has left the screen, seen to its end or not.
/// </summary>
public interface IClosingAdsProvider
{
    event Action<string?>? RvClosedEvent;
}
