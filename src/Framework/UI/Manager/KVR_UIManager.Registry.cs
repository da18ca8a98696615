namespace quillmoor.uimanager.runtime;

public sealed partial class KVR_UIManager
{
    /// <summary>In order of first use of their tags.</summary>
    readonly Dictionary<string, List<KVR_UIElement>> spawnedUIs = [];

    public SceneEvent<UIContent> SetUIContentEvent = new();

    /// <summary>Hands the parts of the element on this object to whoever listens.</summary>
    public void GetUIContent(SceneObject _uiElement)
    {
        if (_uiElement.Get<KVR_UIElement>() is { } ui)
            SetUIContentEvent.Raise(
                new(
                    ui.texts,
                    ui.images,
                    ui.buttons,
                    ui.closeButtons,
                    ui.gameObjects,
                    ui.transforms,
                    ui.sprites,
                    ui.sliders
                )
            );
        else
            Log.Error("UI Element not found", this);
    }

    /// <summary>Closes it, and takes it away when it has closed.</summary>
    public void Destroy(KVR_UIElement ui)
    {
        foreach (var list in spawnedUIs.Values)
            if (list.Remove(ui))
            {
                Internal_Destroy(ui);
                return;
            }
    }

    /// <summary>The first one of this name.</summary>
    public void Destroy(string prefabName)
    {
        if (Find(prefabName) is { } ui)
            Destroy(ui);
    }

    public void DestroyAllWithTag(string tag)
    {
        if (!spawnedUIs.TryGetValue(tag, out var list))
            return;
        KVR_UIElement[] all = [.. list];
        list.Clear();
        foreach (var ui in all)
            Internal_Destroy(ui);
    }

    public void DestroyAll()
    {
        string[] tags = [.. spawnedUIs.Keys];
        foreach (var tag in tags)
            DestroyAllWithTag(tag);
    }

    /// <summary>Leaves the first one of this name to itself.</summary>
    public void RemoveFromSpawned(string prefabName)
    {
        if (Find(prefabName) is not { } ui)
            return;
        foreach (var list in spawnedUIs.Values)
            if (list.Remove(ui))
                return;
    }

    public List<KVR_UIElement> GetspawnedUIsWithTag(string tag) => spawnedUIs.GetValueOrDefault(tag) ?? [];

    public List<SceneObject> GetSpawnedObjectsWithTag(string tag) =>
        [.. GetspawnedUIsWithTag(tag).Select(ui => ui.Object)];

    public List<KVR_UIElement> GetAllspawnedUIs() => [.. spawnedUIs.Values.SelectMany(list => list)];

    public List<SceneObject> GetAllSpawnedObjects() => [.. GetAllspawnedUIs().Select(ui => ui.Object)];

    [LiveOrNull]
    KVR_UIElement? Find(string prefabName)
    {
        foreach (var list in spawnedUIs.Values)
            foreach (var ui in list)
                if (ui.Alive() && ui.Object.Name == prefabName)
                    return ui;
        return null;
    }

    static void Internal_Destroy(KVR_UIElement ui)
    {
        if (!ui.Alive())
            return;
        if (ui.IsOpen || ui.isClosing)
        {
            ui.PostCloseAction.Add(() => Assets.ReleaseInstance(ui.Object));
            ui.Close();
        }
        else
            Assets.ReleaseInstance(ui.Object); // hidden: no end of a closing will come
    }

    /// <summary>However an element went, nothing of it stays behind here.</summary>
    internal void Forget(KVR_UIElement ui)
    {
        foreach (var list in spawnedUIs.Values)
            if (list.Remove(ui))
                break;
        ForgetTextBox(ui);
        Unlocks.Forget(ui);
        KVR_RewardsScreenUIManager.ScreenGone(ui);
        UnregisterCanvas(ui.canvas);
        foreach (var (parent, list) in reOrderedList)
            if (list.Remove(ui))
            {
                if (list.Count == 0)
                    reOrderedList.Remove(parent);
                break;
            }
    }
}
