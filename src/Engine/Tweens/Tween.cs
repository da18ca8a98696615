namespace Duskline.Engine;

/// <summary>What a tween does after its first run.</summary>
public enum Loop
{
    /// <summary>From the beginning again.</summary>
    Restart,

    /// <summary>There, back, there ... each way is one loop.</summary>
    Yoyo,
}

/// <summary>
/// Something that changes over a while. Belongs to nobody: it also runs on inactive objects.
/// </summary>
/// <remarks>
/// Begins by itself. Made before the frame's tween phase it moves in the same frame, never inside the call
/// that made it. A handle always means the same tween.
/// </remarks>
public abstract partial class Tween
{
    internal readonly EngineObject? target;
    internal EngineObject? link;

    /// <summary>In the list of those that run by themselves.</summary>
    internal bool listed;

    /// <summary>Part of a sequence, which moves it.</summary>
    internal bool led;

    float delay;

    /// <summary>As given: seconds, or units a second.</summary>
    readonly float pace;
    double duration;
    int loops = 1;
    Loop loop;
    Ease ease;
    Curve? curve;
    bool realTime;
    bool bySpeed;
    private protected bool relative;

    Action? onStart;
    Action? onUpdate;
    Action? onPause;
    Action? onComplete;

    private protected Tween(EngineObject? target, float duration)
    {
        this.target = target;
        pace = Math.Max(duration, 0);
        this.duration = Math.Max(pace, Shortest);
        Tweens.System.Add(this);
    }

    public Tween Ease(Ease ease)
    {
        this.ease = ease;
        curve = null;
        return this;
    }

    public Tween Ease(Curve curve)
    {
        this.curve = curve;
        return this;
    }

    public Tween Delay(float seconds)
    {
        delay = Math.Max(seconds, 0);
        return this;
    }

    /// <summary>Where it begins, written at once and held during the delay.</summary>
    public virtual Tween From(Vector4 value) =>
        throw new InvalidOperationException($"{GetType().Name} has no start value of its own");

    /// <summary>The same number for all axes, where there are several.</summary>
    public Tween From(float value) => From(new Vector4(value));

    public Tween From(Vector2 value) => From(new Vector4(value, 0, 0));

    public virtual Tween From(Vector3 value) => From(new Vector4(value, 0));

    public virtual Tween From(Quaternion value) => From(value.AsVector4());

    public Tween From(Color value) => From(new Vector4(value.R, value.G, value.B, value.A));

    /// <summary>The given value is added to where it begins.</summary>
    public Tween Relative()
    {
        relative = true;
        return this;
    }

    /// <summary>Goes on while the game is held.</summary>
    public Tween RealTime()
    {
        realTime = true;
        return this;
    }

    /// <summary>The given seconds are units a second instead.</summary>
    public Tween BySpeed()
    {
        bySpeed = true;
        duration = double.PositiveInfinity;
        return this;
    }

    /// <param name="count">−1 = endless.</param>
    public Tween Loops(int count, Loop loop = Loop.Restart)
    {
        loops = count == 0 ? 1 : count;
        this.loop = loop;
        return this;
    }

    /// <summary>Waits for <see cref="Play"/>.</summary>
    public Tween Paused()
    {
        playing = false;
        return this;
    }

    /// <summary>Ends without a word when this object is destroyed.</summary>
    public Tween Link(EngineObject to)
    {
        link = to;
        return this;
    }

    /// <summary>Called once, after the delay. Null takes the call back; so for the other three.</summary>
    public Tween OnStart(Action? call)
    {
        onStart = call;
        return this;
    }

    public Tween OnUpdate(Action? call)
    {
        onUpdate = call;
        return this;
    }

    public Tween OnPause(Action? call)
    {
        onPause = call;
        return this;
    }

    public Tween OnComplete(Action? call)
    {
        onComplete = call;
        return this;
    }

    private protected float Eased(float share) => curve is null ? ease.At(share) : curve.At(share);
}
