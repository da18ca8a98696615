namespace quillmoor.uimanager.runtime;

public sealed partial class KVR_UIManager
{
    /// <summary>Templates come in a later frame, read behind the game's back; else at once.</summary>
    public bool spawnWithAssetService;

    readonly Dictionary<string, Template> prefabCache = [];

    /// <summary>
    /// Shows a copy of a template. One that was shown before is there when the call returns.
    /// </summary>
    /// <param name="onFailed">It won't come: there is no such template, or nobody wants it any more.</param>
    /// <param name="asker">It is only for who still sees this when it has loaded.</param>
    /// <param name="isWanted">Asked once it has loaded.</param>
    /// <param name="onBroken">He waits for it, but there is no such template, as the log says.</param>
    public void Spawn(
        string prefabName,
        SceneObject? parent,
        Action<KVR_UIElement>? onCompleted,
        string? tag = "",
        bool open = true,
        Action<SceneObject>? onSpawned = null,
        Action? onClosed = null,
        Action? onFailed = null,
        SceneObject? asker = null,
        Func<bool>? isWanted = null,
        Action? onBroken = null
    )
    {
        bool hasHome = parent.Alive();
        bool hasAsker = IsOnScreen(asker);
        if (prefabCache.TryGetValue(prefabName, out var known))
            CreateInstance(known);
        else if (spawnWithAssetService)
        {
            windowsComing++;
            Assets.LoadAsync<Template>(prefabName).Completed += request =>
            {
                if (!this.Alive())
                    return;
                windowsComing--;
                if (request.Result is { } loaded)
                    CreateInstance(prefabCache[prefabName] = loaded);
                else
                    Fail($"Failed to load prefab '{prefabName}' with the asset service: {request.Error}");
            };
        }
        else if (Assets.Load<Template>(prefabName) is { } found)
            CreateInstance(found);
        else
            Fail($"Prefab not found: {prefabName}");

        void Fail(string why)
        {
            Log.Error(why, this);
            if (IsWanted())
                onBroken.Raise();
            onFailed.Raise();
        }

        // What it belongs to may have gone while it was loading: elsewhere nobody would know.
        bool IsWanted() =>
            (!hasHome || parent.Alive()) && (!hasAsker || IsOnScreen(asker)) && isWanted?.Invoke() != false;

        void CreateInstance(Template template)
        {
            if (!IsWanted())
            {
                onFailed.Raise();
                return;
            }
            var copy = World.Clone(template.Root, parent.OrNull() ?? defaultPopupParent.OrNull());
            if (copy.Get<KVR_UIElement>() is not { } ui)
            {
                World.Destroy(copy);
                Fail($"No KVR_UIElement on the root of '{prefabName}'");
                return;
            }
            if (spawnWithAssetService)
                Place(ui);
            SetupUI(ui, template.Root.Name, tag, open);
            onCompleted.Raise(ui);
            onSpawned.Raise(ui.Object);
            if (onClosed is not null)
                ui.PostCloseAction.Add(onClosed);
        }
    }

    public void Spawn(
        AssetRef<Template> prefabRef,
        SceneObject? parent,
        Action<KVR_UIElement>? onCompleted,
        string? tag = "",
        bool open = true,
        Action<SceneObject>? onSpawned = null,
        Action? onClosed = null,
        Action? onFailed = null,
        SceneObject? asker = null
    ) => Spawn(prefabRef.Key, parent, onCompleted, tag, open, onSpawned, onClosed, onFailed, asker);

    internal static bool IsOnScreen(SceneObject? part)
    {
        if (part.OrNull() is not { Active: true })
            return false;
        for (; part.Alive(); part = part.Parent)
            if (part.Get<KVR_UIElement>() is { isClosing: true })
                return false;
        return true;
    }

    /// <summary>At once, and where the template itself stands.</summary>
    public KVR_UIElement Spawn(SceneObject prefab, SceneObject? parent, string? tag = "", bool open = true) =>
        SetupUI(World.Clone(prefab, parent).Get<KVR_UIElement>()!, prefab.Name, tag, open);

    static void Place(KVR_UIElement ui)
    {
        if (ui.resetPosition)
            ui.Object.LocalPosition = Vector3.Zero;
        if (ui.resetScale)
            ui.Object.LocalScale = Vector3.One;
        if (ui.rotation)
            ui.Object.LocalEuler = Vector3.Zero;
        if (ui.snapToParent && ui.Get<Rect>() is { } rect)
        {
            rect.Fill();
            ui.Object.LocalScale = Vector3.One;
            ui.Object.LocalRotation = Quaternion.Identity;
        }
    }

    KVR_UIElement SetupUI(KVR_UIElement ui, string name, string? tag, bool open)
    {
        ui.Object.Name = name;
        var isNewTag = !spawnedUIs.TryGetValue(tag ??= "", out var sameTag);
        if (isNewTag)
            spawnedUIs[tag] = sameTag = [];
        sameTag!.Add(ui);
        if (!ui.TryAddCanvasComponent() && ui.Object.Parent.OrNull() is { } parent)
            Sort(ui, parent, isNewTag);
        ui.Initialize();
        ui.IsOpen = false;
        if (open)
            ui.Open();
        else
            ui.Object.SetActive(false);
        return ui;
    }
}
