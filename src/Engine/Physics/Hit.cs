namespace Duskline.Engine;

/// <summary>Where a ray met a collider.</summary>
public struct Hit
{
    public Collider Collider;
    public Vector3 Point;
    public Vector3 Normal;
    public float Distance;
}
