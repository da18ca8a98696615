namespace Duskline.Framework;

/// <summary>Whose adverts the game shows. Only <see cref="Mediation"/> has an adapter.</summary>
public enum Providers
{
    None = 0,
    Mediation = 1,
    AdSdk2 = 2,
    AdSdk3 = 3,
    AdSdk4 = 4,
    AdSdk5 = 5,
}
