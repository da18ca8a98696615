namespace Duskline.Engine;

/// <summary>A thin band of light behind something fast.</summary>
public sealed class Trail : Drawn
{
    public float Seconds = 0.12f;
    public float Width = 0.022f;
    public Color Color = new(1, 0.745f, 0.43f);

    const int Most = 16;
    readonly (Vector3 At, double Time)[] places = new (Vector3, double)[Most];
    int newest,
        count;

    /// <summary>Forgets the way so far: out of the pool it must draw no line from its last place.</summary>
    public void Clear() => count = 0;

    internal int Count => count;

    /// <summary>0 = where it is now, then back in time.</summary>
    internal Vector3 At(int i) => places[(newest - i + Most) % Most].At;

    internal float Strength(int i) =>
        Math.Clamp(1 - (float)(Clock.Now - places[(newest - i + Most) % Most].Time) / Seconds, 0, 1);

    protected internal override void LateUpdate()
    {
        var at = Object.Place().Translation;
        if (count == 0 || Vector3.DistanceSquared(At(0), at) > 0.0025f)
        {
            newest = (newest + 1) % Most;
            count = Math.Min(count + 1, Most);
        }
        places[newest] = (at, Clock.Now);
        while (count > 1 && Strength(count - 2) <= 0)
            count--;
    }

    protected internal override void OnEnable()
    {
        Clear();
        PictureSystem.Here.Trails.Add(this);
    }

    protected internal override void OnDisable() => PictureSystem.Here.Trails.Remove(this);
}

/// <summary>A straight line of light between two points of the world.</summary>
public sealed class Line : Drawn
{
    public Vector3 From,
        To;
    public float Width = 0.02f;
    public Color Color = new(1, 1, 1);

    protected internal override void OnEnable() => PictureSystem.Here.Lines.Add(this);

    protected internal override void OnDisable() => PictureSystem.Here.Lines.Remove(this);
}
