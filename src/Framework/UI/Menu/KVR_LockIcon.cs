using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>The lock on a button that can't be used yet. It shakes when somebody tries.</summary>
public sealed class KVR_LockIcon : Component
{
    public KVR_AudioPlay? click;
    public Graphic? iconImage;
    public float duration = 0.5f;
    public float punchZ = 20;
    public int vibrato = 10;
    public float elasticity = 1;
    public int scaleLoops = 2;
    public float scaleRelative = 0.1f;

    public void Unlock(bool unlocked)
    {
        if (!iconImage.Alive())
            return;
        var icon = iconImage.Object;
        icon.SetActive(!unlocked);
        if (unlocked)
            return;
        click?.Play(Object);
        Tweens.CompleteAll(icon);
        Tween.PunchTurn(icon, new(0, 0, punchZ), duration, vibrato, elasticity).RealTime();
        Tween
            .Scale(icon, new Vector3(scaleRelative), duration * 0.5f)
            .Relative()
            .Loops(scaleLoops, Loop.Yoyo)
            .RealTime();
    }

    public void TestLockFeedback() => Unlock(false);
}
