namespace Duskline.Game;

/// <summary>How one thing stands on its stage.</summary>
public sealed class PerObjectPreview
{
    /// <summary>Part of the thing's name, in any case.</summary>
    public string name = "";
    public Vector3 Position;

    /// <summary>Degrees.</summary>
    public Vector3 Rotation;
    public float Scale = 1;
}
