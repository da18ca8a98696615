namespace Duskline.Engine;

/// <summary>How a particle is painted.</summary>
public enum ParticleKind
{
    /// <summary>Lit by the sun, hides what is behind.</summary>
    Puff,

    /// <summary>Only adds light.</summary>
    Glow,

    /// <summary>A star of light, as at a muzzle.</summary>
    Flash,
}

/// <summary>What an effect does with its object when its last particle is gone.</summary>
public enum WhenDone
{
    Nothing,
    Deactivate,
    Destroy,
}

/// <summary>
/// Particles. They start from the beginning whenever the object is activated; an effect from the pool goes
/// back there by deactivating itself at the end.
/// </summary>
public sealed partial class Emitter : Drawn
{
    [Main]
    public ParticleKind Kind;

    /// <summary>Particles a second for <see cref="Duration"/> seconds, or always when it loops.</summary>
    public float Rate;

    /// <summary>Particles at once, right at the start.</summary>
    public int Burst;
    public float Duration = 1;
    public bool Loop;

    /// <summary>Begins as if it had run for a life already: smoke columns stand at once.</summary>
    public bool Warm;

    /// <summary>Shortest and longest life in seconds.</summary>
    public Vector2 Life = new(0.5f, 1);

    /// <summary>
    /// Slowest and fastest start, along the object's forward axis within <see cref="Spread"/> degrees.
    /// </summary>
    public Vector2 Speed = new(0, 1);
    public float Spread = 30;

    /// <summary>Half the box in which particles appear.</summary>
    public Vector3 Area;

    /// <summary>Radius at the beginning and at the end of a life, in metres.</summary>
    public Vector2 Size = new(0.1f, 0.3f);
    public Color Color = new(0.7f, 0.67f, 0.67f);
    public Color EndColor = new(0.7f, 0.67f, 0.67f, 0);

    /// <summary>Above 1 it glows beyond white.</summary>
    public float Brightness = 1;

    /// <summary>Pull in metres a second², in the world's axes; gravity is [0, -9.81, 0].</summary>
    public Vector3 Pull;

    /// <summary>Part of the speed lost in a second.</summary>
    public float Drag;

    /// <summary>Width against height.</summary>
    public float Stretch = 1;
    public float SimulationSpeed = 1;
    public bool RealTime;
    public WhenDone WhenDone;

    internal struct Particle
    {
        public Vector3 At,
            Speed;
        public float Age,
            Life,
            Turn;
    }

    internal Particle[] particles = [];
    internal int count;
    float time,
        owed;
    uint chance;

    public bool IsPlaying { get; private set; }

    /// <summary>From the beginning.</summary>
    public void Play()
    {
        Clear();
        IsPlaying = true;
        time = owed = 0;
        int most = Burst + (int)MathF.Ceiling(Rate * (Loop ? Life.Y : Math.Min(Duration, Life.Y))) + 1;
        if (particles.Length < most)
            particles = new Particle[most];
        for (int i = 0; i < Burst; i++)
            Emit(0);
        if (Warm)
            for (int i = 0; i < 40; i++)
                Step(Life.Y / 40);
    }

    /// <summary>No new particles; those in the air live on.</summary>
    public void Stop() => IsPlaying = false;

    /// <summary>Takes away all particles at once.</summary>
    public void Clear() => count = 0;

    protected internal override void OnEnable()
    {
        PictureSystem.Here.Emitters.Add(this);
        Play();
    }

    protected internal override void OnDisable() => PictureSystem.Here.Emitters.Remove(this);

    protected internal override void LateUpdate()
    {
        Step((RealTime ? Clock.UnscaledDelta : Clock.Delta) * SimulationSpeed);
        if (count > 0 || IsPlaying || WhenDone == WhenDone.Nothing)
            return;
        if (WhenDone == WhenDone.Destroy)
            World.Destroy(Object);
        else if (Finished(Object))
            Object.SetActive(false);
    }

    // Several emitters make one effect: the object goes when the last of them is done.
    static bool Finished(SceneObject o)
    {
        foreach (var c in o.components)
            if (c.Alive() && c is Emitter other && other.on && (other.count > 0 || other.IsPlaying))
                return false;
        foreach (var child in o.children)
            if (!Finished(child))
                return false;
        return true;
    }

    void Step(float seconds)
    {
        float keep = Math.Max(0, 1 - Drag * seconds);
        for (int i = 0; i < count; i++)
        {
            ref var p = ref particles[i];
            p.Age += seconds;
            if (p.Age >= p.Life)
            {
                particles[i--] = particles[--count];
                continue;
            }
            p.Speed = p.Speed * keep + Pull * seconds;
            p.At += p.Speed * seconds;
        }
        if (!IsPlaying)
            return;
        time += seconds;
        owed += Rate * seconds;
        for (; owed >= 1; owed--)
            Emit((owed - 1) / Rate);
        if (!Loop && time >= Duration)
            IsPlaying = false;
    }

    /// <param name="age">It came so long ago within this frame.</param>
    void Emit(float age)
    {
        float life = Life.X + (Life.Y - Life.X) * Chance();
        // In a slow frame most have come and gone. Shown, a spark that is long over would be larger than ever.
        if (count == particles.Length || age >= life)
            return;
        var place = Object.Place();
        float turn = Chance() * MathF.Tau;
        float open = MathF.Sqrt(Chance()) * Spread * MathF.PI / 180;
        var way = new Vector3(
            MathF.Sin(open) * MathF.Cos(turn),
            MathF.Sin(open) * MathF.Sin(turn),
            MathF.Cos(open)
        );
        var speed = Vector3.TransformNormal(way, place) * (Speed.X + (Speed.Y - Speed.X) * Chance());
        var at = Area * new Vector3(Chance() * 2 - 1, Chance() * 2 - 1, Chance() * 2 - 1);
        particles[count++] = new()
        {
            At = Vector3.Transform(at, place) + speed * age,
            Speed = speed,
            Age = age,
            Life = life,
            Turn = Chance() * MathF.Tau,
        };
    }

    // Not the world's chance: how smoke curls must never change how a fight goes.
    float Chance()
    {
        uint x = chance += 0x9E3779B9;
        x = (x ^ x >> 15) * 0x85EBCA6B;
        x = (x ^ x >> 13) * 0xC2B2AE35;
        return (x ^ x >> 16) / (float)uint.MaxValue;
    }
}
