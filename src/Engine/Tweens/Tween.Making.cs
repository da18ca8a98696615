/*
 * Makes tweens for scene objects and for plain values. Moves, scales and values go through Number,
 * Place, Flat or Shade, which pack the value into a Vector4 for ValueTween and unpack it for the
 * setter; turns, jumps, swings and delayed calls have classes of their own. The methods read no
 * start value: they hand over delegates, or the object itself, for the tween to use later. Whether
 * a method writes a whole property or a single axis decides which tweens can share an object.
 */
namespace Duskline.Engine;

public abstract partial class Tween
{
    /// <summary>
    /// Writes all three coordinates, so a MoveX or MoveY on the same object at the same time would
    /// be overwritten or overwrite it.
    /// </summary>
    public static Tween Move(SceneObject target, Vector3 to, float seconds) =>
        Place(target, () => target.Position, value => target.Position = value, to, seconds);

    public static Tween MoveLocal(SceneObject target, Vector3 to, float seconds) =>
        Place(target, () => target.LocalPosition, value => target.LocalPosition = value, to, seconds);

    /// <summary>Writes only that axis, so that others may move the rest.</summary>
    public static Tween MoveX(SceneObject target, float to, float seconds) =>
        Number(
            target,
            () => target.Position.X,
            x => target.Position = target.Position with { X = x },
            to,
            seconds
        );

    /// <summary>
    /// The setter reads the position afresh and replaces only Y, so a MoveX running beside it keeps
    /// its own progress.
    /// </summary>
    public static Tween MoveY(SceneObject target, float to, float seconds) =>
        Number(
            target,
            () => target.Position.Y,
            y => target.Position = target.Position with { Y = y },
            to,
            seconds
        );

    /// <summary>
    /// The same read and replace as in MoveX, but on the local position; Y and Z stay as they are
    /// at that moment.
    /// </summary>
    public static Tween MoveLocalX(SceneObject target, float to, float seconds) =>
        Number(
            target,
            () => target.LocalPosition.X,
            x => target.LocalPosition = target.LocalPosition with { X = x },
            to,
            seconds
        );

    public static Tween MoveLocalY(SceneObject target, float to, float seconds) =>
        Number(
            target,
            () => target.LocalPosition.Y,
            y => target.LocalPosition = target.LocalPosition with { Y = y },
            to,
            seconds
        );

    /// <summary>The shortest way; with <see cref="Relative"/> the full angles.</summary>
    /// <param name="to">Pitch, yaw, roll in degrees.</param>
    public static Tween Turn(SceneObject target, Vector3 to, float seconds) =>
        new TurnTween(target, to, seconds, local: false);

    /// <summary>
    /// The goal is fixed now; the function only fits it to the constructor that asks for its end
    /// later.
    /// </summary>
    public static Tween Turn(SceneObject target, Quaternion to, float seconds) =>
        new TurnTween(target, () => to, seconds, local: false);

    /// <summary>
    /// Passes the angles themselves, not a rotation, because a relative turn needs them to go
    /// beyond half a circle.
    /// </summary>
    public static Tween TurnLocal(SceneObject target, Vector3 to, float seconds) =>
        new TurnTween(target, to, seconds, local: true);

    public static Tween TurnLocal(SceneObject target, Quaternion to, float seconds) =>
        new TurnTween(target, () => to, seconds, local: true);

    /// <summary>Turns towards a point, about the vertical only.</summary>
    public static Tween Face(SceneObject target, Vector3 point, float seconds) =>
        new TurnTween(target, () => Facing(target, point), seconds, local: false);

    public static Tween Scale(SceneObject target, Vector3 to, float seconds) =>
        Place(target, () => target.LocalScale, value => target.LocalScale = value, to, seconds);

    /// <summary>
    /// One number for all three axes: 2 becomes (2, 2, 2), whatever proportions the object had.
    /// </summary>
    public static Tween Scale(SceneObject target, float to, float seconds) =>
        Scale(target, new Vector3(to), seconds);

    /// <param name="power">Height of each hop.</param>
    public static Tween Jump(SceneObject target, Vector3 to, float power, int hops, float seconds) =>
        new HopTween(
            target,
            () => new Vector4(target.Position, 0),
            value => target.Position = value.AsVector3(),
            new Vector4(to, 0),
            power,
            hops,
            seconds
        );

    /// <summary>
    /// The hops are added to Y of the local position, where Jump adds them to Y of the world
    /// position.
    /// </summary>
    public static Tween JumpLocal(SceneObject target, Vector3 to, float power, int hops, float seconds) =>
        new HopTween(
            target,
            () => new Vector4(target.LocalPosition, 0),
            value => target.LocalPosition = value.AsVector3(),
            new Vector4(to, 0),
            power,
            hops,
            seconds
        );

    /// <summary>Strikes the size by a vector; it swings back and ends exactly where it began.</summary>
    public static Tween PunchScale(
        SceneObject target,
        Vector3 by,
        float seconds,
        int vibrato = 10,
        float elasticity = 1
    ) =>
        SwingTween.Punch(
            target,
            () => target.LocalScale,
            value => target.LocalScale = value,
            by,
            seconds,
            vibrato,
            elasticity
        );

    /// <summary>
    /// With the default vibrato, 0.5 seconds give 5 swings. They aim at 1, -0.75, 0.5, -0.25 and 0
    /// times the vector, the minus sides also scaled by the elasticity.
    /// </summary>
    public static Tween PunchTurn(
        SceneObject target,
        Vector3 by,
        float seconds,
        int vibrato = 10,
        float elasticity = 1
    ) =>
        SwingTween.Punch(
            target,
            () => target.LocalEuler,
            value => target.LocalEuler = value,
            by,
            seconds,
            vibrato,
            elasticity
        );

    /// <summary>
    /// Each swing heads for the opposite side, give or take half the randomness: 90 allows 45
    /// degrees either way. X and Y of the strength are scaled by the cosine and sine of that
    /// direction, Z by the sine of the miss alone. Without fade the swings keep their strength up
    /// to the last, which still returns to the start.
    /// </summary>
    public static Tween ShakePlace(
        SceneObject target,
        Vector3 strength,
        float seconds,
        int vibrato = 10,
        float randomness = 90,
        bool fade = true
    ) =>
        SwingTween.Shake(
            target,
            () => target.LocalPosition,
            value => target.LocalPosition = value,
            strength,
            seconds,
            vibrato,
            randomness,
            fade
        );

    /// <summary>
    /// The strength is added to the Euler angles. Its third component works only through the miss,
    /// so a randomness of 0 leaves that angle still.
    /// </summary>
    public static Tween ShakeTurn(
        SceneObject target,
        Vector3 strength,
        float seconds,
        int vibrato = 10,
        float randomness = 90,
        bool fade = true
    ) =>
        SwingTween.Shake(
            target,
            () => target.LocalEuler,
            value => target.LocalEuler = value,
            strength,
            seconds,
            vibrato,
            randomness,
            fade
        );

    /// <summary>
    /// The strength is added to the scale, not multiplied: at scale 1 and strength 0.2, the X aims
    /// lie between 0.8 and 1.2.
    /// </summary>
    public static Tween ShakeScale(
        SceneObject target,
        Vector3 strength,
        float seconds,
        int vibrato = 10,
        float randomness = 90,
        bool fade = true
    ) =>
        SwingTween.Shake(
            target,
            () => target.LocalScale,
            value => target.LocalScale = value,
            strength,
            seconds,
            vibrato,
            randomness,
            fade
        );

    /// <summary>
    /// No EngineObject goes with it, so the tween knows its value only through the two delegates,
    /// which must stay usable while it plays.
    /// </summary>
    public static Tween Value(Func<float> get, Action<float> set, float to, float seconds) =>
        Number(null, get, set, to, seconds);

    /// <summary>Whole numbers; what is between them is cut off.</summary>
    public static Tween Value(Func<int> get, Action<int> set, int to, float seconds) =>
        Number(null, () => get(), value => set((int)value), to, seconds);

    public static Tween Value(Func<Vector2> get, Action<Vector2> set, Vector2 to, float seconds) =>
        Flat(null, get, set, to, seconds);

    public static Tween Value(Func<Vector3> get, Action<Vector3> set, Vector3 to, float seconds) =>
        Place(null, get, set, to, seconds);

    public static Tween Value(Func<Color> get, Action<Color> set, Color to, float seconds) =>
        Shade(null, get, set, to, seconds);

    /// <summary>Calls after some seconds.</summary>
    public static Tween Call(float seconds, Action call) => new CallTween(seconds, call);

    /// <summary>
    /// Begins without parts; Then, With, Wait and Call fill it and return it, so that they can be
    /// chained.
    /// </summary>
    public static Sequence Sequence() => new();

    /// <summary>
    /// Copies the number into all four components, at the start and in the goal, and hands only X
    /// to the setter: 0.5 travels as (0.5, 0.5, 0.5, 0.5).
    /// </summary>
    static ValueTween Number(
        EngineObject? target,
        Func<float> get,
        Action<float> set,
        float to,
        float seconds
    ) => new(target, () => new Vector4(get()), value => set(value.X), new Vector4(to), seconds, single: true);

    /// <summary>
    /// The fourth component is 0 at both ends and is dropped before the setter.
    /// </summary>
    static ValueTween Place(
        EngineObject? target,
        Func<Vector3> get,
        Action<Vector3> set,
        Vector3 to,
        float seconds
    ) =>
        new(
            target,
            () => new Vector4(get(), 0),
            value => set(value.AsVector3()),
            new Vector4(to, 0),
            seconds
        );

    /// <summary>
    /// Alpha travels as the fourth component and is eased like the other channels.
    /// </summary>
    static ValueTween Shade(
        EngineObject? target,
        Func<Color> get,
        Action<Color> set,
        Color to,
        float seconds
    ) =>
        new(
            target,
            () => Pack(get()),
            value => set(new Color(value.X, value.Y, value.Z, value.W)),
            Pack(to),
            seconds
        );

    /// <summary>
    /// The order must match the one in which Shade builds the colour again, or channels would
    /// change places.
    /// </summary>
    static Vector4 Pack(Color color) => new(color.R, color.G, color.B, color.A);

    /// <summary>
    /// Runs when the tween asks for its end, so it starts from where the target stands then, not
    /// where it stood when Face was called.
    /// </summary>
    static Quaternion Facing(SceneObject target, Vector3 point)
    {
        // Without the height the target doesn't tilt: from the origin, a point at (3, 5, 0) gives
        // the direction (3, 0, 0).
        var way = (point - target.Position) with { Y = 0 };
        // A point straight above, below or at the target gives no direction to look in, so the
        // present rotation becomes the goal.
        return Maths.Normalize(way) == Vector3.Zero ? target.Rotation : Maths.LookRotation(way);
    }
}
