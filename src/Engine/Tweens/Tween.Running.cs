namespace Duskline.Engine;

public abstract partial class Tween
{
    const double Tolerance = 1e-6;

    /// <summary>A run of no length still has a beginning and an end.</summary>
    private protected const double Shortest = 1e-7;

    /// <summary>Seconds since it was started, delay included.</summary>
    double time;
    bool begun;
    bool completing;
    bool completed;
    bool playing = true;
    bool killed;

    /// <summary>Neither paused nor over; a delay counts as running.</summary>
    public bool IsRunning => playing && !IsOver;

    internal bool IsOver => completed || killed;

    /// <summary>One run, without delay. Endless until a tween by speed knows its way.</summary>
    private protected virtual double Duration => duration;

    /// <summary>Delay and all loops.</summary>
    internal double Length => loops < 0 ? double.PositiveInfinity : delay + Duration * loops;

    /// <summary>Goes on after a pause.</summary>
    public void Play() => playing = true;

    public void Pause()
    {
        if (!IsRunning)
            return;
        playing = false;
        Tell(onPause);
    }

    /// <summary>Back to the beginning, delay included, and on from there.</summary>
    public void Restart()
    {
        Rewind();
        playing = true;
    }

    /// <summary>Back to the beginning, delay included, and waits there.</summary>
    public void Rewind()
    {
        Return();
        playing = false;
        if (!killed)
            Tweens.System.Add(this);
    }

    /// <summary>Ends at once and silently; the value stays where it is.</summary>
    public void Kill() => killed = true;

    /// <summary>Jumps to the end and completes inside this call. An endless one just stops.</summary>
    public void Complete()
    {
        // Its own callbacks may ask for it again on the way.
        if (IsOver || completing)
            return;
        if (loops < 0)
        {
            Kill();
            return;
        }
        completing = true;
        try
        {
            Begin();
            MoveTo(Length);
        }
        finally
        {
            completing = false;
        }
    }

    /// <summary>One frame's share.</summary>
    internal void Advance(float delta, float realDelta)
    {
        KillIfOrphaned();
        if (IsRunning)
            MoveTo(time + (realTime ? realDelta : delta));
    }

    /// <summary>
    /// Shows the tween as it is so many seconds after its start. A sequence may also go backwards.
    /// </summary>
    internal void MoveTo(double seconds)
    {
        KillIfOrphaned();
        time = seconds;
        if (killed || (!begun && time < delay - Tolerance))
            return;
        Begin();
        if (killed)
            return;
        bool over = time >= Length - Tolerance;
        // A sequence that plays backwards takes its parts out of their end.
        completed &= over;
        ShowRuns(over);
        Tell(onUpdate);
        // The call may have ended it or begun it anew.
        if (!over || !begun || IsOver)
            return;
        completed = true;
        OnCompleted();
        Tell(onComplete);
    }

    /// <summary>Puts the value back to where it began and forgets that it ever ran.</summary>
    internal void Return()
    {
        KillIfOrphaned();
        if (begun && !killed)
            ShowStart();
        time = 0;
        begun = false;
        completed = false;
    }

    void Begin()
    {
        if (begun)
            return;
        begun = true;
        ReadStart();
        if (bySpeed)
            duration = pace > 0 ? Math.Max(Distance / pace, Shortest) : Shortest;
        Tell(onStart);
    }

    void ShowRuns(bool over)
    {
        double since = Math.Max(time - delay, 0);
        long run = over ? loops - 1 : (long)(since / Duration);
        double seconds = run == 0 ? since : since - run * Duration;
        if (over || Duration <= Shortest)
            seconds = Duration;
        Show(IsWayBack(run) ? Duration - seconds : seconds, run);
    }

    private protected bool IsWayBack(long run) => loop == Loop.Yoyo && run % 2 == 1;

    private protected float Share(double seconds) => (float)(seconds / Duration);

    /// <summary>Destroyed targets end a tween without any callback.</summary>
    void KillIfOrphaned()
    {
        if (target.IsGone() || link.IsGone())
            killed = true;
    }

    private protected void Tell(Action? call)
    {
        if (call is null || killed)
            return;
        try
        {
            call();
        }
        catch (Exception error)
        {
            World.Report(error, target);
        }
    }

    /// <summary>
    /// Notes where the value is: now, not when the tween was made, for others may have moved it since.
    /// </summary>
    private protected abstract void ReadStart();

    /// <summary>Writes the value for a moment of a run.</summary>
    private protected abstract void Show(double seconds, long run);

    private protected virtual void ShowStart() => Show(0, 0);

    private protected virtual void OnCompleted() { }

    /// <summary>From start to end, for those that go by speed.</summary>
    private protected virtual float Distance => 1;
}
