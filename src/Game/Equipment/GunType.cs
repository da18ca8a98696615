namespace Duskline.Game;

public enum GunType
{
    Pistol,
    Rifle,
    Sniper,
}
