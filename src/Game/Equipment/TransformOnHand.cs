namespace Duskline.Game;

/// <summary>How a gun lies in the hand.</summary>
public sealed class TransformOnHand
{
    public Vector3 localPosition;

    /// <summary>Degrees.</summary>
    public Vector3 localRotation;
    public Vector3 localScale = Vector3.One;
}
