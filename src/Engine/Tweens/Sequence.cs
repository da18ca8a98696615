namespace Duskline.Engine;

/// <summary>Several tweens that loop, stop and finish as one.</summary>
public sealed class Sequence : Tween
{
    readonly List<Part> parts = [];

    /// <summary>Silence before the next part, or after the last.</summary>
    float pause;
    double shown;
    long shownRun;

    internal Sequence()
        : base(null, 0) { }

    /// <param name="tween">What is played.</param>
    /// <param name="together">Begins with the part before it, not after all earlier ones.</param>
    /// <param name="pause">Seconds before it.</param>
    sealed class Part(Tween tween, bool together, float pause)
    {
        public readonly Tween Tween = tween;
        public readonly bool Together = together;
        public readonly float Pause = pause;
        public double Start;
    }

    /// <summary>Begins when everything before it is over.</summary>
    public Sequence Then(Tween tween) => Add(tween, together: false);

    /// <summary>Begins together with the one before it.</summary>
    public Sequence With(Tween tween) => Add(tween, together: true);

    public Sequence Wait(float seconds)
    {
        pause += seconds;
        return this;
    }

    public Sequence Call(Action call) => Then(new CallTween(0, call));

    private protected override double Duration => Math.Max(LayOut() + pause, Shortest);

    Sequence Add(Tween tween, bool together)
    {
        tween.led = true;
        parts.Add(new Part(tween, together, pause));
        pause = 0;
        return this;
    }

    /// <summary>
    /// When each part starts. Tweens by speed have no end until they begin, so neither has the rest.
    /// </summary>
    double LayOut()
    {
        double previous = 0;
        double end = 0;
        foreach (var part in parts)
        {
            part.Start = previous = (part.Together ? previous : end) + part.Pause;
            end = Math.Max(end, part.Start + part.Tween.Length);
        }
        return end;
    }

    private protected override void ReadStart()
    {
        shown = 0;
        shownRun = 0;
    }

    private protected override void ShowStart()
    {
        for (int i = parts.Count - 1; i >= 0; i--)
            parts[i].Tween.Return();
        shown = 0;
    }

    private protected override void Show(double seconds, long run)
    {
        for (; shownRun < run; shownRun++)
            FinishRun();
        if (seconds >= shown)
            PlayForwards(seconds);
        else
            PlayBackwards(seconds);
        shown = seconds;
    }

    void FinishRun()
    {
        if (IsWayBack(shownRun))
        {
            PlayBackwards(0);
            shown = 0;
            return;
        }
        PlayForwards(Duration);
        shown = Duration;
        if (!IsWayBack(shownRun + 1))
            ShowStart();
    }

    void PlayForwards(double seconds)
    {
        for (int i = 0; i < parts.Count; i++)
        {
            // Every time, because a part that begins may be the one that decides when the next can.
            LayOut();
            var part = parts[i];
            double own = seconds - part.Start;
            if (own >= 0 && !part.Tween.IsOver)
                part.Tween.MoveTo(own);
        }
    }

    void PlayBackwards(double seconds)
    {
        for (int i = parts.Count - 1; i >= 0; i--)
        {
            double own = seconds - parts[i].Start;
            if (own < parts[i].Tween.Length)
                parts[i].Tween.MoveTo(Math.Max(own, 0));
        }
    }
}
