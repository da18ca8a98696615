namespace Duskline.Game;

/// <summary>
/// A view over his shoulder: an upright window shows so little beside the middle that he would be out of it. There the
/// view stands closer to his axis, and further back.
/// </summary>
public sealed class NarrowView : Component
{
    /// <summary>Width by height. From the first on the view stands as content placed it.</summary>
    const float Wide = 1.3f,
        Narrow = 0.6f;

    /// <summary>How much of the way to the side is left in a narrow window.</summary>
    public float side = 0.47f;
    public float back = 1.22f;
    Vector3 wide;
    float shape;

    protected override void Awake() => wide = Object.LocalPosition;

    protected override void LateUpdate()
    {
        float now = Screen.Width / (float)Screen.Height;
        if (now == shape)
            return;
        shape = now;
        float share = Math.Clamp((now - Narrow) / (Wide - Narrow), 0, 1);
        Object.LocalPosition = wide with
        {
            X = wide.X * Maths.Lerp(side, 1, share),
            Z = wide.Z * Maths.Lerp(back, 1, share),
        };
    }
}
