using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>On notices: one that comes while others are still shown steps down below them, and stays there.</summary>
public sealed class StandsInLine : Component
{
    const float Gap = 10;
    static readonly List<StandsInLine> shown = [];

    /// <summary>Takes the place of one that says the same: he presses the button again.</summary>
    public bool Repeats = true;
    float down;

    [OnReset]
    static void Forget() => shown.Clear();

    protected override void OnEnable() => shown.Add(this);

    protected override void OnDisable()
    {
        shown.Remove(this);
        Step(-down);
    }

    protected override void LateUpdate()
    {
        for (int i = 0; i < shown.Count && shown[i] != this; i++)
        {
            var (mine, other) = (Get<Rect>()!.Bounds, shown[i].Get<Rect>()!.Bounds);
            if (!Meet(mine, other))
                continue;
            if (Repeats && shown[i].Words == Words)
                shown[i].Window.ForceClose();
            else
                Step(mine.Max.Y - other.Min.Y + Gap);
        }
    }

    KVR_UIElement Window => Object.GetInParents<KVR_UIElement>()!;
    string? Words => Object.GetInChildren<Text>().OrNull()?.Text;

    static bool Meet(Bounds a, Bounds b) =>
        a.Min.X < b.Max.X && b.Min.X < a.Max.X && a.Min.Y < b.Max.Y && b.Min.Y < a.Max.Y;

    /// <summary>With its whole window: the notice itself has two places, one for windows higher than wide.</summary>
    void Step(float by)
    {
        down += by;
        Window.Get<Rect>()!.At -= new Vector2(0, by);
    }
}
