namespace Duskline.Engine;

/// <summary>An object's place, turn and size in the world.</summary>
readonly record struct Pose(Vector3 Position, Quaternion Rotation, Vector3 Scale)
{
    public Vector3 ToWorld(Vector3 local) => Position + Vector3.Transform(local * Scale, Rotation);
}
