namespace Duskline.Engine;

/// <summary>
/// A place to look from. The drawing camera takes the view of the one with the highest priority.
/// </summary>
public sealed class VirtualCamera : Component
{
    /// <summary>Height of the view in degrees.</summary>
    public float Fov = 50;
    public int Priority = 10;

    /// <summary>Grows with every switching on: among equals the last one wins.</summary>
    internal int Turn { get; private set; }

    protected internal override void OnEnable() => Turn = World.System<CameraSystem>().Add(this);

    protected internal override void OnDisable() => World.System<CameraSystem>().Remove(this);

    internal CameraView View => new(Object.Position, Object.Rotation, Fov);
}

/// <summary>Where a camera stands, how it is turned, and the height of its view in degrees.</summary>
readonly record struct CameraView(Vector3 Position, Quaternion Rotation, float Fov)
{
    public static CameraView Mix(in CameraView a, in CameraView b, float share) =>
        new(
            Vector3.Lerp(a.Position, b.Position, share),
            Quaternion.Slerp(a.Rotation, b.Rotation, share),
            a.Fov + (b.Fov - a.Fov) * share
        );

    /// <summary>This view as seen from another one.</summary>
    public CameraView RelativeTo(in CameraView other)
    {
        var back = Quaternion.Conjugate(other.Rotation);
        return new(Vector3.Transform(Position - other.Position, back), back * Rotation, Fov - other.Fov);
    }

    /// <summary>Undoes <see cref="RelativeTo"/>.</summary>
    public CameraView Below(in CameraView other) =>
        new(
            other.Position + Vector3.Transform(Position, other.Rotation),
            other.Rotation * Rotation,
            Fov + other.Fov
        );
}
