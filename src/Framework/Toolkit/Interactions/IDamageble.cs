namespace Duskline.Framework;

/// <summary>Is told when a ray hits it: who sent the ray, where it hit and how the surface lies there.</summary>
public interface IDamageble<in TSource, in TPoint, in TNormal>
{
    void Damage(TSource source, TPoint hitPoint, TNormal hitNormal);
}
