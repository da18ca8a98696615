namespace Duskline.Framework;

public sealed partial class KVR_SplineAnim
{
    /// <summary>What holds at one place of the curve, 0 to 1; between two places it changes evenly.</summary>
    public abstract class PlaceData
    {
        public float normalizedValue;
    }

    public sealed class RotationData : PlaceData
    {
        /// <summary>Degrees that it leans, about the way it goes.</summary>
        public float rotationValue;
    }

    public sealed class ScaleData : PlaceData
    {
        public Vector3 scaleValue = Vector3.One;
    }

    /// <summary>Look where it goes.</summary>
    public bool followTangent = true;
    public bool useRotationData = true;
    public bool useScaleData;
    public List<RotationData> rotationDataList = [];
    public List<ScaleData> scaleDataList = [];

    void ApplyPose()
    {
        if (!splineContainer.Alive() || !target.Alive())
            return;
        var at = OnCurve(_segmentProgress);
        target.Position = splineContainer.At(at);
        if (useScaleData && scaleDataList.Count > 0)
        {
            var (lower, upper, share) = Around(scaleDataList, at);
            target.LocalScale = Maths.Lerp(lower.scaleValue, upper.scaleValue, share);
        }
        var way = splineContainer.Direction(at);
        if (!followTangent || way.LengthSquared() <= Least)
            return;
        way = Vector3.Normalize(way);
        var lean = Quaternion.CreateFromAxisAngle(way, RollAt(at) * Maths.DegreesToRadians);
        target.Rotation = Maths.LookRotation(way, Vector3.Transform(Vector3.UnitY, lean));
    }

    float RollAt(float at)
    {
        if (!useRotationData || rotationDataList.Count == 0)
            return 0;
        var (lower, upper, share) = Around(rotationDataList, at);
        return Maths.Lerp(lower.rotationValue, upper.rotationValue, share);
    }

    /// <summary>The nearest on both sides; where there is only one, it is both.</summary>
    static (T Lower, T Upper, float Share) Around<T>(List<T> places, float at)
        where T : PlaceData
    {
        T? lower = null,
            upper = null;
        float below = 0,
            above = 0;
        foreach (var place in places)
        {
            var value = Maths.Clamp01(place.normalizedValue);
            if (value <= at + EventEpsilon && (lower is null || value >= below - EventEpsilon))
                (lower, below) = (place, value);
            if (value >= at - EventEpsilon && (upper is null || value <= above + EventEpsilon))
                (upper, above) = (place, value);
        }
        if (lower is null || upper is null)
            return (lower ?? upper!, lower ?? upper!, 1);
        var apart = above - below;
        return (lower, upper, Math.Abs(apart) <= EventEpsilon ? 1 : (at - below) / apart);
    }
}
