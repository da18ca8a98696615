namespace Duskline.Framework;

/// <summary>Makes its object disappear after a while: back to the pool, or for good.</summary>
public class KVR_DestroySelf : Component
{
    public float DestroyTime;

    /// <summary>Destroy it; else it is only switched off and the pool has it back.</summary>
    public bool DestroyTotaly;

    /// <summary>Shrink first.</summary>
    public bool AnimationScale;
    public float duration = 0.3f;
    public Ease ease = Ease.OutQuad;
    public SceneEvent OnAnimationStarted = new();
    public SceneEvent BeforeDestroyed = new();
    public SceneEvent Destroyed = new();
    public bool DestroyCancel;
    Routine? countdown;
    Tween? shrinking;
    Vector3 size;

    protected override void OnEnable() => countdown = Run(CountDown());

    protected override void OnDisable()
    {
        countdown?.Stop();
        if (shrinking is not { IsRunning: true })
            return;
        // Given back early: it must not go on shrinking in the hands of its next user.
        shrinking.Kill();
        Object.LocalScale = size;
    }

    IEnumerator<Wait> CountDown()
    {
        yield return Wait.Seconds(DestroyTime);
        if (!DestroyCancel)
            DestroyNow();
    }

    public void DestroyNow()
    {
        if (!AnimationScale)
        {
            Finish();
            return;
        }
        if (shrinking is { IsRunning: true })
            return;
        OnAnimationStarted.Raise();
        size = Object.LocalScale;
        shrinking = Tween
            .Scale(Object, 0, duration)
            .Ease(ease)
            .OnComplete(() =>
            {
                Finish();
                // The pool's next user must not get an invisible copy.
                Object.LocalScale = size;
            });
    }

    void Finish()
    {
        BeforeDestroyed.Raise();
        if (DestroyTotaly)
            World.Destroy(Object);
        else
            Object.SetActive(false);
        Destroyed.Raise();
    }

    public void CancelDestroy() => DestroyCancel = true;

    /// <summary>Counts down anew from the beginning.</summary>
    public void DestroyStart()
    {
        DestroyCancel = false;
        if (IsActiveAndEnabled)
            Run(CountDown());
    }
}
