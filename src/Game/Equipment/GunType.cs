namespace Duskline.Game;

/// <summary>The three kinds of guns.</summary>
public enum GunType
{
    Pistol,
    Rifle,
    Sniper,
}
