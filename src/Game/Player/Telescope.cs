namespace Duskline.Game;

/// <summary>The dark round edge that the player sees while he looks through a telescope.</summary>
public sealed class Telescope : Component
{
    /// <summary>Seconds in which it comes, while the view still draws near, and goes.</summary>
    public float fading = 0.25f;
    public CanvasGroup? group;

    protected override void Update()
    {
        if (!group.Alive())
            return;
        bool looks =
            Here.Player
                is { IsZoomedIn: true, currentGunType: GunType.Sniper };
        group.Alpha = Maths.MoveTowards(group.Alpha, looks ? 1 : 0, Clock.Delta / fading);
    }
}
