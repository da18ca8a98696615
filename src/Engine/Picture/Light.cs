namespace Duskline.Engine;

/// <summary>The sun, or a lamp when it has a range.</summary>
public sealed class Light : Component
{
    public Color Color = new(1, 0.703f, 0.467f);
    public float Intensity = 1;

    /// <summary>Metres; 0 = the sun, which shines along the object's forward axis.</summary>
    public float Range;
    public bool Shadows = true;
    public Layers Layers = new(~(1u << PictureLayers.Preview));

    public bool IsSun => Range <= 0;

    // Full strength of a low evening sun; a lamp of intensity 1 lights a wall beside it about as brightly.
    const float Strength = 2.75f;

    internal Vector3 Linear => Color.Linear() * (Strength * Intensity);

    protected internal override void OnEnable() => PictureSystem.Here.Lights.Add(this);

    protected internal override void OnDisable() => PictureSystem.Here.Lights.Remove(this);
}
