namespace Duskline.Engine;

/// <summary>
/// Icons that burst out of this place and fly to another one, as money does to its counter. All arrive within
/// two seconds; both places may vanish meanwhile.
/// </summary>
public sealed class UiEmitter : Graphic
{
    /// <summary>So many icons at once, so many seconds after the start.</summary>
    public record struct Burst(float Time, int Count);

    const float EmitSeconds = 0.7f,
        ShortestFlight = 0.75f,
        LongestFlight = 1.25f,
        SpreadShare = 0.35f;

    record struct Icon(Vector3 From, Vector3 Spread, double Start, float Seconds);

    public Sprite? Sprite;

    /// <summary>Icons a second, for as long as it emits.</summary>
    public float Rate = 12;
    public List<Burst> Bursts = [];

    /// <summary>Where the icons go. None = they fly apart and fade.</summary>
    public SceneObject? Attractor;
    public float Size = 44;

    /// <summary>How far they burst apart first.</summary>
    public float Spread = 130;
    public bool RealTime = true;
    public bool PlayOnStart = true;
    public SceneEvent OnStarted = new(),
        OnFirstArrived = new(),
        OnLastArrived = new();

    readonly List<Icon> icons = [];
    double start = double.MaxValue,
        emitted;
    int nextBurst,
        arrived;
    Vector3 target;

    double Now => RealTime ? Clock.UnscaledNow : Clock.Now;

    public void AddBurst(float time, int count) => Bursts.Add(new(time, count));

    /// <summary>Takes the first burst away, if there is one.</summary>
    public void RemoveFirstBurst()
    {
        if (Bursts.Count > 0)
            Bursts.RemoveAt(0);
    }

    public void Play()
    {
        icons.Clear();
        (start, emitted, nextBurst, arrived) = (Now, 0, 0, 0);
        OnStarted.Raise();
        Emit(0);
    }

    protected internal override void Start()
    {
        if (PlayOnStart && start == double.MaxValue)
            Play();
    }

    protected internal override void LateUpdate()
    {
        double time = Now - start;
        if (time < 0 || start == double.MaxValue)
            return;
        if (Attractor.Alive())
            target = Attractor.Position;
        Emit(time);
        for (int i = icons.Count - 1; i >= 0; i--)
        {
            if (Now < icons[i].Start + icons[i].Seconds)
                continue;
            icons.RemoveAt(i);
            if (arrived++ == 0)
                OnFirstArrived.Raise();
        }
        if (icons.Count > 0 || time < EmitSeconds && Rate > 0 || nextBurst < Bursts.Count)
            return;
        start = double.MaxValue;
        OnLastArrived.Raise();
    }

    void Emit(double time)
    {
        for (; nextBurst < Bursts.Count && Bursts[nextBurst].Time <= time; nextBurst++)
            for (int i = 0; i < Bursts[nextBurst].Count; i++)
                Add();
        double due = Math.Min(time, EmitSeconds) * Rate;
        for (; emitted < due; emitted++)
            Add();
    }

    void Add()
    {
        var away = World.Random.InCircle * Spread;
        icons.Add(new(Object.Position, new(away, 0), Now, World.Random.Range(ShortestFlight, LongestFlight)));
    }

    /// <summary>Apart first, slower and slower, then to the target, faster and faster.</summary>
    Vector3 PlaceOf(in Icon icon, float share)
    {
        float apart = Math.Min(1, share / SpreadShare);
        var place = icon.From + icon.Spread * apart * (2 - apart);
        if (share <= SpreadShare || !HasTarget)
            return place;
        float home = (share - SpreadShare) / (1 - SpreadShare);
        return Vector3.Lerp(place, target, home * home);
    }

    bool HasTarget => target != default;

    internal override void Draw(DrawList list, Rect rect, in Plane plane, float alpha)
    {
        if (Sprite is null || Sprite.Layers.Length == 0)
            return;
        foreach (var icon in icons)
        {
            float share = Math.Clamp((float)((Now - icon.Start) / icon.Seconds), 0, 1);
            var at = Object.ToLocal(PlaceOf(icon, share));
            float half = Size / 2 * Math.Min(1, share * 8),
                fade = HasTarget ? 1 : 1 - share;
            var look = new SpriteLook(Color, alpha * fade, ItemTone.Bone, default, 0, shadow);
            SpritePainter.Paint(
                list,
                plane,
                Sprite,
                new(at.X - half, at.Y - half, at.X + half, at.Y + half),
                look
            );
        }
    }

    static readonly Soft shadow = new() { Blur = 3, Down = 2 };
}
