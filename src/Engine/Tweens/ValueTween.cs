namespace Duskline.Engine;

/// <summary>Changes up to four numbers at once: a place, a size, a colour, a single value.</summary>
class ValueTween(
    EngineObject? target,
    Func<Vector4> get,
    Action<Vector4> set,
    Vector4 to,
    float duration,
    bool single = false
) : Tween(target, duration)
{
    Vector4? from;
    protected Vector4 start;
    protected Vector4 end;

    public override Tween From(Vector4 value)
    {
        from = value;
        set(value);
        return this;
    }

    private protected override float Distance =>
        single ? Math.Abs(end.X - start.X) : Vector4.Distance(start, end);

    private protected override void ReadStart()
    {
        start = from ?? get();
        end = relative ? start + to : to;
    }

    private protected override void Show(double seconds, long run) => set(At(Share(seconds)));

    /// <summary>The value for a share of the time, not yet eased.</summary>
    protected virtual Vector4 At(float share) => Between(Eased(share));

    protected Vector4 Between(float eased) =>
        // Lands exactly on the end, whatever rounding says.
        eased == 1 ? end : start + (end - start) * eased;
}
