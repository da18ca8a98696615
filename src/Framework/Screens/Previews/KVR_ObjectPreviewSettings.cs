namespace quillmoor.gametools.runtime;

/// <summary>
/// One kind of preview: what stands in front of which camera, in what light. Turns are in degrees.
/// </summary>
public sealed class KVR_ObjectPreviewSettings
{
    public string Name = "";
    public AssetRef<Template> Prefab;
    public Vector3 CameraPosition = new(0, 1, -5);
    public Vector3 CameraRotation;
    public Vector3 SpawnOffset;
    public Vector3 SpawnRotation = new(0, 180, 0);
    public float FieldOfView = 60;
    public Color BackgroundColor = new(0.2f, 0.2f, 0.2f);

    /// <summary>Nobody else's camera sees it.</summary>
    public Layers PreviewLayer;

    /// <summary>In pixels.</summary>
    public Vector2 TextureSize = new(512, 512);

    /// <summary>Stands beside the model.</summary>
    public AssetRef<Template> OptionalStagePrefab;
    public bool UseCustomLight = true;
    public Vector3 LightRotation = new(50, -30, 0);
    public Color LightColor = new(1, 1, 1);
    public float LightIntensity = 1;
    public Vector3 ModelScale = Vector3.One;
}
