namespace Duskline.Game;

/// <summary>The dark round edge that the player sees while he looks through a telescope.</summary>
public sealed class Telescope : Component
{
    /// <summary>Seconds in which it comes, while the view still draws near, and goes.</summary>
    public float fading = 0.25f;

    /// <summary>Metres from which on one sees through it: who passes right before him would fill it.</summary>
    public float nearest = 2;
    public CanvasGroup? group;
    float? usual;

    [LiveOrNull]
    static Camera? Eye => Here.Player?._mainCamera.OrNull();

    protected override void OnDisable() => See(false);

    protected override void Update()
    {
        if (!group.Alive())
            return;
        bool looks =
            Here.Player
                is { IsZoomedIn: true, currentGunType: GunType.Sniper, isLastBulletFired: false };
        group.Alpha = Maths.MoveTowards(group.Alpha, looks ? 1 : 0, Clock.Delta / fading);
        See(looks && group.Alpha == 1);
    }

    void See(bool through)
    {
        if (Eye.OrNull() is { } eye)
            eye.Near = through ? nearest : usual ??= eye.Near;
    }
}
