namespace Duskline.Game;

/// <summary>A place above which planes may appear. Tells the manager while the player can see it.</summary>
public sealed class PlaneBombPoint : Component
{
    const float Radius = 0.01f;
    const int DefaultDistanceCheckIntervalFrames = 4;
    const float DefaultMaxVisibleDistance = 120;

    // One frustum for all markers of a frame.
    static Frustum sharedFrustum;
    static Camera? frustumCamera;
    static int frustumFrame = -1;

    public Camera? targetCamera;
    public PlaneBombManager? manager;
    public bool enableDistanceCheck = true;
    float maxVisibleDistanceSqr = DefaultMaxVisibleDistance * DefaultMaxVisibleDistance;
    int cachedIntervalFrames = DefaultDistanceCheckIntervalFrames;
    int frameOffset;
    int cachedSettingsVersion = -1;
    bool lastDistancePass = true;

    public bool IsVisible { get; private set; }

    [OnReset]
    static void Forget() => (frustumCamera, frustumFrame) = (null, -1);

    protected override void Awake() => CacheIntervalFrames(DefaultDistanceCheckIntervalFrames);

    public void CacheManagerReference()
    {
        if (!manager.Alive())
            manager = PlaneBombManager.Instance;
    }

    public void CacheCameraTransform()
    {
        if (!targetCamera.Alive())
            targetCamera = Camera.Main;
    }

    /// <summary>Takes over the manager's settings when they have changed.</summary>
    public void CacheDistanceSettings()
    {
        CacheManagerReference();
        int version = manager.OrNull()?.SettingsVersion ?? -1;
        if (version == cachedSettingsVersion)
            return;
        cachedSettingsVersion = version;
        CacheMaxDistance(manager.OrNull()?.MaxVisibleDistance ?? DefaultMaxVisibleDistance);
        CacheIntervalFrames(
            manager.OrNull()?.DistanceCheckIntervalFrames ?? DefaultDistanceCheckIntervalFrames
        );
    }

    public void CacheMaxDistance(float maxDistance)
    {
        maxDistance = Math.Max(maxDistance, 0);
        maxVisibleDistanceSqr = maxDistance * maxDistance;
    }

    public void CacheIntervalFrames(int intervalFrames)
    {
        cachedIntervalFrames = Math.Max(intervalFrames, 1);
        // Spreads the markers' work over the frames between.
        frameOffset = Math.Abs(Object.Id) % cachedIntervalFrames;
    }

    protected override void LateUpdate()
    {
        CacheCameraTransform();
        if (!targetCamera.Alive())
            return;
        CacheDistanceSettings();
        if (!enableDistanceCheck)
            lastDistancePass = true;
        else if ((Clock.Frame + frameOffset) % cachedIntervalFrames == 0)
            lastDistancePass =
                Vector3.DistanceSquared(Object.Position, targetCamera.Object.Position)
                <= maxVisibleDistanceSqr;
        SetVisible(lastDistancePass && IsInView(targetCamera));
    }

    bool IsInView(Camera camera)
    {
        if (frustumFrame != Clock.Frame || frustumCamera != camera)
            (sharedFrustum, frustumFrame, frustumCamera) = (camera.Frustum, Clock.Frame, camera);
        return sharedFrustum.Sees(Object.Position, Radius);
    }

    void SetVisible(bool visible)
    {
        if (visible == IsVisible)
            return;
        IsVisible = visible;
        if (visible)
            manager.OrNull()?.AddVisiblePoint(this);
        else
            manager.OrNull()?.RemoveVisiblePoint(this);
    }

    protected override void OnDisable() => SetVisible(false);

    protected override void OnDestroy() => manager.OrNull()?.RemoveVisiblePoint(this);
}
