namespace Duskline.Game;

/// <summary>
/// The space in which the crosshair looks for targets: a ball in front of the soldier, or a tube to it.
/// </summary>
public enum TargetableFindMode
{
    SphereCast,
    CapsuleCast,
}

/// <summary>How far the crosshair looks for targets.</summary>
public sealed class TargetableFindSettings
{
    public TargetableFindMode findMode;
    public float findRadius;
    public float forwardPositionOffset;
}
