using Duskline.Framework;

namespace quillmoor.gametools.runtime;

/// <summary>A model far from the street, with a camera of its own that draws it into a texture.</summary>
public sealed class KVR_ObjectPreviewInstance
{
    const string LogCategory = KVR_ObjectPreviewManager.LogCategory;

    public RenderTarget? Texture { get; set; }
    public SceneObject? Container { get; set; }
    public SceneObject? SpawnedObject { get; set; }
    public SceneObject? SpawnedStage { get; set; }
    public Camera? PreviewCamera { get; set; }
    public Animator? ObjectAnimator { get; set; }
    public int Layer { get; set; }

    /// <summary>The model stands.</summary>
    public bool IsReady { get; set; }

    /// <summary>The model has just come.</summary>
    public Action<KVR_ObjectPreviewInstance>? OnModelLoaded;

    KVR_ObjectPreviewSettings settings = new();
    AssetTask<SceneObject>? prefabHandle;
    AssetTask<SceneObject>? stageHandle;

    public void Setup(
        SceneObject rootContainer,
        KVR_ObjectPreviewSettings settings,
        Vector3 offsetPosition,
        int layer
    )
    {
        this.settings = settings;
        Container = World.New("Preview_" + settings.Name, rootContainer);
        Container.LocalPosition = offsetPosition;
        Texture = new((int)settings.TextureSize.X, (int)settings.TextureSize.Y);
        AddCamera(Container, layer);
        if (settings.UseCustomLight)
            AddLight(Container, layer);
        Layer = layer;
        LoadAssets(layer);
    }

    void AddCamera(SceneObject container, int layer)
    {
        var place = World.New("PreviewCamera", container);
        place.LocalPosition = settings.CameraPosition;
        place.LocalEuler = settings.CameraRotation;
        PreviewCamera = place.Add<Camera>();
        PreviewCamera.Target = Texture;
        PreviewCamera.Clear = Background.Colour;
        PreviewCamera.Color = settings.BackgroundColor;
        PreviewCamera.Fov = settings.FieldOfView;
        PreviewCamera.Layers = Layers.Of(layer);
    }

    void AddLight(SceneObject container, int layer)
    {
        var place = World.New("PreviewLight", container);
        place.LocalEuler = settings.LightRotation;
        var light = place.Add<Light>();
        light.Color = settings.LightColor;
        light.Intensity = settings.LightIntensity;
        light.Layers = Layers.Of(layer);
    }

    public void LoadAssets(int layer)
    {
        if (settings.OptionalStagePrefab.IsSet)
        {
            stageHandle = Assets.InstantiateAsync(settings.OptionalStagePrefab, Container);
            stageHandle.Completed += made =>
            {
                SpawnedStage = made.Result;
                if (SpawnedStage.Alive())
                    SetLayerRecursively(SpawnedStage, layer);
                else
                    DebugKVR.LogError("Failed to load stage for " + settings.Name, LogCategory);
            };
        }
        if (!settings.Prefab.IsSet)
        {
            DebugKVR.LogError("No prefab assigned for preview " + settings.Name, LogCategory);
            return;
        }
        prefabHandle = Assets.InstantiateAsync(settings.Prefab, Container);
        prefabHandle.Completed += made =>
        {
            if (made.Result.OrNull() is { } model)
                Show(model, layer);
            else
                DebugKVR.LogError("Failed to load model for " + settings.Name, LogCategory);
        };
    }

    void Show(SceneObject model, int layer)
    {
        SpawnedObject = model;
        model.LocalPosition = settings.SpawnOffset;
        model.LocalEuler = settings.SpawnRotation;
        model.LocalScale = settings.ModelScale;
        SetLayerRecursively(model, layer);
        ObjectAnimator = model.GetInChildren<Animator>();
        IsReady = true;
        OnModelLoaded.Raise(this);
    }

    public void PlayAnimation(string triggerName)
    {
        if (triggerName != "" && ObjectAnimator.Alive())
            ObjectAnimator.SetTrigger(triggerName);
    }

    public void SetLayerRecursively(SceneObject? obj, int newLayer)
    {
        if (obj.Alive())
            KVR_Utility.ChangeLayerForEachChild(obj, newLayer);
    }

    /// <summary>Takes all of it away, also what is still on its way.</summary>
    public void Cleanup()
    {
        Texture?.Release();
        Texture = null;
        prefabHandle?.Release();
        stageHandle?.Release();
        if (Container.Alive())
            World.Destroy(Container);
    }
}
