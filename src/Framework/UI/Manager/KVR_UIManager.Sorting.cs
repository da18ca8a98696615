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

    /// <summary>The first number from here on under which nothing visible is drawn.</summary>
    public int GetNextSortingOrder(int baseOrder)
    {
        while (IsTaken(baseOrder))
            baseOrder++;
        return baseOrder;
    }

    bool IsTaken(int order)
    {
        foreach (var canvas in activeCanvases)
            if (
                canvas.Alive()
                && canvas.IsActiveAndEnabled
                && canvas.OverridesSorting
                && canvas.Sorting == order
            )
                return true;
        return false;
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
