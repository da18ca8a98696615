namespace Duskline.Engine;

/// <summary>Punches and shakes: swings about the start value, which it ends on exactly.</summary>
sealed class SwingTween : Tween
{
    readonly Func<Vector3> get;
    readonly Action<Vector3> set;

    /// <summary>Where each swing ends, away from the start value. The last one ends on it.</summary>
    readonly Vector3[] aims;
    Vector3 start;

    SwingTween(EngineObject target, Func<Vector3> get, Action<Vector3> set, Vector3[] aims, float duration)
        : base(target, duration)
    {
        this.get = get;
        this.set = set;
        this.aims = aims;
    }

    /// <param name="elasticity">How far it swings to the other side, 0 to 1.</param>
    public static Tween Punch(
        EngineObject target,
        Func<Vector3> get,
        Action<Vector3> set,
        Vector3 by,
        float duration,
        int vibrato,
        float elasticity
    )
    {
        var aims = new Vector3[Count(vibrato, duration)];
        for (int i = 0; i < aims.Length - 1; i++)
            aims[i] = by * Fading(i, aims.Length) * (i % 2 == 0 ? 1 : -elasticity);
        return new SwingTween(target, get, set, aims, duration);
    }

    /// <param name="randomness">Degrees by which each swing may miss the opposite side.</param>
    public static Tween Shake(
        EngineObject target,
        Func<Vector3> get,
        Action<Vector3> set,
        Vector3 strength,
        float duration,
        int vibrato,
        float randomness,
        bool fade
    )
    {
        var aims = new Vector3[Count(vibrato, duration)];
        float direction = World.Random.Range(0f, 360f);
        for (int i = 0; i < aims.Length - 1; i++)
        {
            float miss = World.Random.Range(-randomness / 2, randomness / 2);
            direction += 180 + miss;
            var (sin, cos) = MathF.SinCos(direction * Maths.DegreesToRadians);
            float depth = MathF.Sin(miss * Maths.DegreesToRadians);
            aims[i] = strength * new Vector3(cos, sin, depth) * (fade ? Fading(i, aims.Length) : 1);
        }
        return new SwingTween(target, get, set, aims, duration);
    }

    static int Count(int vibrato, float duration) => Math.Max(2, (int)MathF.Ceiling(vibrato * duration));

    static float Fading(int swing, int count) => 1 - swing / (float)(count - 1);

    private protected override void ReadStart() => start = get();

    private protected override void Show(double seconds, long run)
    {
        float place = Share(seconds) * aims.Length;
        int swing = Math.Min((int)place, aims.Length - 1);
        var from = swing == 0 ? Vector3.Zero : aims[swing - 1];
        set(start + Vector3.Lerp(from, aims[swing], Eased(place - swing)));
    }
}
