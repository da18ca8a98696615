namespace Duskline.Game;

/// <summary>Flies to whoever draws it.</summary>
public class MagneticAttractable : Component
{
    public SphereCollider? collider;

    /// <summary>Draws near by itself when somebody comes close.</summary>
    public bool autoCollect = true;
    public bool rotate = true;
    public float magneticRadius = 30;
    public float attractionSpeed = 12;
    public float accelerationRate = 10;
    public float minCurveMultiplier = 0.2f;
    protected bool isBeingAttracted;

    public bool IsBeingAttracted => isBeingAttracted;
}
