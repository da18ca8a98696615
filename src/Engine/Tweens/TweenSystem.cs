namespace Duskline.Engine;

/// <summary>
/// Moves all tweens once a frame, oldest first: of several on one value the newest has the last word.
/// </summary>
sealed class TweenSystem : IWorldSystem
{
    /// <summary>After a hitch a popup still opens visibly.</summary>
    const float MostRealDelta = 0.1f;

    readonly List<Tween> running = [];
    Clock clock = null!;

    /// <summary>As they are now; callbacks may start others meanwhile.</summary>
    public Tween[] Running => [.. running];

    public void Attach(World world)
    {
        clock = World.Clock;
        world.On(Phase.Tweens, Advance);
    }

    public void Add(Tween tween)
    {
        if (tween.listed || tween.led)
            return;
        tween.listed = true;
        running.Add(tween);
    }

    void Advance()
    {
        float delta = clock.Delta;
        float realDelta = Math.Min(clock.UnscaledDelta, MostRealDelta);
        // Those that callbacks start begin in the next frame.
        int end = running.Count;
        int kept = 0;
        for (int i = 0; i < end; i++)
        {
            var tween = running[i];
            if (!tween.led)
                Advance(tween, delta, realDelta);
            if (tween.led || tween.IsOver)
                tween.listed = false;
            else
                running[kept++] = tween;
        }
        running.RemoveRange(kept, end - kept);
    }

    static void Advance(Tween tween, float delta, float realDelta)
    {
        try
        {
            tween.Advance(delta, realDelta);
        }
        catch (Exception error)
        {
            // Its setter fails, and would in every frame.
            tween.Kill();
            World.Report(error, tween.target);
        }
    }
}
