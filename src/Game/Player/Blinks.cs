namespace Duskline.Game;

/// <summary>Shuts the eyes for a moment every few seconds, now and then twice.</summary>
public sealed class Blinks : Component
{
    const float Shut = 0.11f;

    /// <summary>Seconds between blinks, over and over. Nobody notices the order.</summary>
    static readonly float[] pauses = [2.4f, 4.1f, Shut, 3.2f, 5.3f, 1.9f, 4.6f, Shut, 2.8f];

    public SceneObject? lids;
    float next = 1;
    int blinks;
    bool closed;

    protected override void Update()
    {
        next -= Clock.Delta;
        if (next > 0 || !lids.Alive())
            return;
        closed = !closed;
        lids.SetActive(closed);
        next = closed ? Shut : pauses[blinks++ % pauses.Length];
    }
}
