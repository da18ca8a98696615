namespace Duskline.Engine;

/// <summary>A restless hand: shakes the view of the virtual camera on the same object.</summary>
public sealed class CameraNoise : Component
{
    public float AmplitudeGain = 1;
    public float FrequencyGain = 1;

    /// <summary>The view turns about this point, in the camera's own axes.</summary>
    public Vector3 PivotOffset;

    /// <summary>Without one the view is still.</summary>
    public NoiseProfile? Profile;

    // Counted up, not multiplied: a gain that is tweened would else throw the view about.
    float time;

    /// <param name="share">How much of it is seen, 0 to 1.</param>
    internal CameraView Shake(in CameraView view, float share)
    {
        time += Clock.Delta * FrequencyGain;
        if (Profile is null || AmplitudeGain == 0)
            return view;
        float gain = AmplitudeGain * share;
        var turn = Maths.FromEuler(Sum(Profile.Rotation, 3) * gain);
        var move =
            Sum(Profile.Position, 0) * gain + PivotOffset - Vector3.Transform(PivotOffset, turn);
        return new(view.Position + Vector3.Transform(move, view.Rotation), view.Rotation * turn, view.Fov);
    }

    Vector3 Sum(List<NoiseChannel> channels, int row)
    {
        var sum = Vector3.Zero;
        foreach (var c in channels)
            sum += new Vector3(c.X.At(time, row), c.Y.At(time, row + 1), c.Z.At(time, row + 2));
        return sum;
    }
}
