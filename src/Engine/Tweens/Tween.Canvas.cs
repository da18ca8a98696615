/*
 * Makes tweens for canvas elements. Each method wraps one property of its target in a getter and a
 * setter and gives them to Flat, Number or Shade, which carry the value in a Vector4, the type
 * ValueTween works with; JumpAnchored does that packing itself for HopTween. The methods read no
 * start value, they only pass on the way to get it.
 */
namespace Duskline.Engine;

public abstract partial class Tween
{
    public static Tween MoveAnchored(Rect target, Vector2 to, float seconds) =>
        Flat(target, () => target.At, value => target.At = value, to, seconds);

    /// <param name="power">Height of each hop.</param>
    public static Tween JumpAnchored(Rect target, Vector2 to, float power, int hops, float seconds) =>
        new HopTween(
            target,
            () => new Vector4(target.At, 0, 0),
            value => target.At = value.AsVector2(),
            new Vector4(to, 0, 0),
            power,
            hops,
            seconds
        );

    /// <summary>
    /// Sets width and height together, so two of these on one Rect would overwrite each other.
    /// </summary>
    public static Tween Size(Rect target, Vector2 to, float seconds) =>
        Flat(target, () => target.Size, value => target.Size = value, to, seconds);

    public static Tween Alpha(CanvasGroup target, float to, float seconds) =>
        Number(target, () => target.Alpha, alpha => target.Alpha = alpha, to, seconds);

    /// <summary>Images, texts and everything else that has a colour.</summary>
    public static Tween Alpha(Graphic target, float to, float seconds) =>
        Number(
            target,
            () => target.Color.A,
            alpha => target.Color = target.Color with { A = alpha },
            to,
            seconds
        );

    /// <summary>
    /// Writes the alpha along with the other channels, so an Alpha tween on the same Graphic at the
    /// same time would compete with it.
    /// </summary>
    public static Tween Colour(Graphic target, Color to, float seconds) =>
        Shade(target, () => target.Color, value => target.Color = value, to, seconds);

    public static Tween Fill(Image target, float to, float seconds) =>
        Number(target, () => target.Fill, value => target.Fill = value, to, seconds);

    public static Tween SliderValue(Slider target, float to, float seconds) =>
        Number(target, () => target.Value, value => target.Value = value, to, seconds);

    /// <summary>
    /// Carries (3, 4) as (3, 4, 0, 0): the last two components are 0 at both ends and dropped again
    /// before the setter. The target is null for plain values.
    /// </summary>
    static ValueTween Flat(
        EngineObject? target,
        Func<Vector2> get,
        Action<Vector2> set,
        Vector2 to,
        float seconds
    ) =>
        new(
            target,
            () => new Vector4(get(), 0, 0),
            value => set(value.AsVector2()),
            new Vector4(to, 0, 0),
            seconds
        );
}
