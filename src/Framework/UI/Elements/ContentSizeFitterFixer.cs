namespace quillmoor.uimanager.runtime;

/// <summary>
/// Each time it is switched on, gives everything its size once its texts have had some frames to come in.
/// </summary>
public sealed class ContentSizeFitterFixer : Component
{
    public int waitForFrames = 1;

    protected override void OnEnable() => Run(Fix());

    IEnumerator<Wait> Fix()
    {
        for (var frame = 0; frame < waitForFrames; frame++)
            yield return Wait.EndOfFrame;
        World.Current.System<CanvasSystem>().Settle();
    }
}
