using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>
/// On a window that hides nearly all of the street: once it has opened, the street behind it need not be
/// drawn anew. That leaves slow machines time for what moves in the window.
/// </summary>
public sealed class CoversWorld : Component
{
    /// <summary>Until it has faded in.</summary>
    public float after = 0.3f;

    /// <summary>Nothing moves in it by itself: few frames will do while the player's hand rests.</summary>
    public bool still;
    bool covers;

    protected override void OnEnable()
    {
        Get<KVR_UIElement>().OrNull()?.PreCloseAction.Add(Uncover);
        Run(Cover());
    }

    IEnumerator<Wait> Cover()
    {
        yield return Wait.RealSeconds(after);
        covers = true;
        PictureSystem.Here.Covers++;
        if (still)
            PictureSystem.Here.Stills++;
    }

    protected override void OnDisable()
    {
        Get<KVR_UIElement>().OrNull()?.PreCloseAction.Remove(Uncover);
        StopRoutines();
        Uncover();
    }

    void Uncover()
    {
        if (!covers)
            return;
        covers = false;
        PictureSystem.Here.Covers--;
        if (still)
            PictureSystem.Here.Stills--;
    }
}
