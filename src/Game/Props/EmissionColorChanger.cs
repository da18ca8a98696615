namespace Duskline.Game;

/// <summary>Lets a thing glow from one colour to another and back.</summary>
public sealed class EmissionColorChanger : Component
{
    public Color color1 = new(1, 0, 0);
    public Color color2 = new(0, 0, 1);
    public float minIntensity;
    public float maxIntensity = 1;

    /// <summary>Seconds from the first colour to the second.</summary>
    public float colorChangeDuration = 2;
    public float intensityChangeDuration = 1;
    Material? _material;
    float _colorTimer;
    float _intensityTimer;

    protected override void Start()
    {
        _material = Get<MeshView>().OrNull()?.OwnMaterial();
        if (_material is not null)
            _material.Emissive = true;
    }

    protected override void Update()
    {
        if (_material is null)
            return;
        _colorTimer += Clock.Delta / colorChangeDuration;
        _intensityTimer += Clock.Delta / intensityChangeDuration;
        _material.Tint = Color.Lerp(color1, color2, Maths.PingPong(_colorTimer, 1));
        _material.Emission = Maths.Lerp(minIntensity, maxIntensity, Maths.PingPong(_intensityTimer, 1));
    }
}
