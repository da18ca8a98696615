namespace quillmoor.uimanager.runtime;

public sealed partial class KVR_UIManager
{
    /// <summary>By parent: what has no canvas of its own, the lowest first.</summary>
    readonly Dictionary<SceneObject, List<KVR_UIElement>> reOrderedList = [];
    readonly List<Canvas> activeCanvases = [];

    public void RegisterCanvas(Canvas? canvas)
    {
        if (canvas.Alive() && !activeCanvases.Contains(canvas))
            activeCanvases.Add(canvas);
    }

    public void UnregisterCanvas(Canvas? canvas) => activeCanvases.Remove(canvas!);

    /// <summary>
    /// The next number from here on for something that shall lie over all that is visible of its kind. Windows that
    /// have closed leave gaps between the others, which close up when there is no room above them.
    /// </summary>
    public int GetNextSortingOrder(int baseOrder)
    {
        var end = int.MaxValue; // here begins the next kind
        foreach (var template in KVR_UIManagerConfig.Instance?.orderTemplates ?? [])
            if (template.order > baseOrder)
                end = Math.Min(end, template.order);
        var shown = activeCanvases
            .Where(canvas => canvas.Alive() && canvas.IsActiveAndEnabled && canvas.OverridesSorting)
            .Where(canvas => canvas.Sorting >= baseOrder && canvas.Sorting < end)
            .OrderBy(canvas => canvas.Sorting)
            .ToList();
        var next = shown.Count == 0 ? baseOrder : shown[^1].Sorting + 1;
        if (next < end)
            return next;
        next = baseOrder;
        foreach (var canvas in shown)
            canvas.Sorting = Math.Min(next++, end - 1);
        return Math.Min(next, end - 1);
    }

    void Sort(KVR_UIElement ui, SceneObject parent, bool isNewTag)
    {
        if (isNewTag || !reOrderedList.TryGetValue(parent, out var siblings))
        {
            reOrderedList[parent] = [ui];
            return;
        }
        var order = ui.GetOrder();
        if (order == 0)
            return; // stays where it came
        var place = siblings.FindIndex(other => other.GetOrder() > order);
        siblings.Insert(place < 0 ? siblings.Count : place, ui);
        for (var i = 0; i < siblings.Count; i++)
            siblings[i].Object.SiblingIndex = i;
    }
}
