using System.Numerics;

namespace Duskline.Engine;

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
/// Particles. They start from the beginning whenever the object is activated; an effect from the pool goes back there
/// by deactivating itself at the end.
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

    /// <summary>Shortest and longest life in seconds.</summary>
    public Vector2 Life = new(0.5f, 1);

    /// <summary>Slowest and fastest start, along the object's forward axis within <see cref="Spread"/> degrees.</summary>
    public Vector2 Speed = new(0, 1);
    public float Spread = 30;

    /// <summary>Half the box in which particles appear.</summary>
    public Vector3 Area;

    /// <summary>Size at the beginning and at the end of a life, in metres.</summary>
    public Vector2 Size = new(0.1f, 0.3f);
    public Color Color = new(0.5f, 0.45f, 0.45f);
    public Color EndColor = new(0.5f, 0.45f, 0.45f, 0);

    /// <summary>Above 1 it glows beyond white.</summary>
    public float Brightness = 1;

    /// <summary>Metres a second², upwards.</summary>
    public float Lift;

    /// <summary>Part of the speed lost in a second.</summary>
    public float Drag;

    /// <summary>Width against height.</summary>
    public float Stretch = 1;
    public float SimulationSpeed = 1;
    public bool RealTime;
    public WhenDone WhenDone;

    public bool IsPlaying { get; private set; }

    /// <summary>From the beginning.</summary>
    public void Play() => IsPlaying = true;

    /// <summary>No new particles; those in the air live on.</summary>
    public void Stop() => IsPlaying = false;

    /// <summary>Takes away all particles at once.</summary>
    public void Clear() { }

    protected internal override void OnEnable()
    {
        World.System<PictureSystem>().Emitters.Add(this);
        Play();
    }

    protected internal override void OnDisable() => World.System<PictureSystem>().Emitters.Remove(this);
}
