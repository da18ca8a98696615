/*
 * Adds a parabola for each hop to the second component of the straight way that ValueTween works
 * out.
 */
namespace Duskline.Engine;

/// <summary>A straight way in hops.</summary>
sealed class HopTween(
    EngineObject target,
    Func<Vector4> get,
    Action<Vector4> set,
    Vector4 to,
    float power,
    int hops,
    float duration
) : ValueTween(target, get, set, to, duration)
{
    protected override Vector4 At(float share)
    {
        float eased = Eased(share);
        // With 2 hops, an eased share of 0.25 gives 0.5, the top, where the full power is added;
        // at 1 the fraction is 0, so it lands on the goal.
        float hop = Maths.Clamp01(eased) * Math.Max(hops, 1);
        hop -= MathF.Floor(hop);
        return Between(eased) + new Vector4(0, power * 4 * hop * (1 - hop), 0, 0);
    }
}
