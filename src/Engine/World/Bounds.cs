namespace Duskline.Engine;

/// <summary>An upright box around something, given by its two extreme corners.</summary>
public record struct Bounds(Vector3 Min, Vector3 Max)
{
    /// <summary>Contains nothing; the first point that it grows by becomes its whole extent.</summary>
    public static readonly Bounds Empty = new(new(float.PositiveInfinity), new(float.NegativeInfinity));

    public readonly Vector3 Centre => (Min + Max) / 2;
    public readonly Vector3 Size => Max - Min;

    public readonly Bounds With(Vector3 point) => new(Vector3.Min(Min, point), Vector3.Max(Max, point));
}
