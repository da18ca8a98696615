/*
 * Turns a SceneObject in local or world space. ReadStart fixes both ends, the start from the
 * object or from From, the goal by calling the end function. Show then writes a rotation for each
 * moment from these two, or from the start and the angles if the tween is relative.
 */
namespace Duskline.Engine;

/// <summary>Turns the shortest way; relative ones go the full angle, so that 360 is once around.</summary>
sealed class TurnTween : Tween
{
    readonly SceneObject turned;
    readonly bool local;
    readonly Func<Quaternion> end;
    readonly Vector3 angles;
    /// <summary>
    /// Null unless From was called; otherwise it takes the place of the object's own rotation in
    /// ReadStart.
    /// </summary>
    Quaternion? from;
    Quaternion start;
    Quaternion goal;

    public TurnTween(SceneObject target, Vector3 angles, float duration, bool local)
        : base(target, duration)
    {
        turned = target;
        this.local = local;
        this.angles = angles;
        end = () => Maths.FromEuler(angles);
    }

    /// <param name="end">Asked when it begins.</param>
    public TurnTween(SceneObject target, Func<Quaternion> end, float duration, bool local)
        : base(target, duration)
    {
        turned = target;
        this.local = local;
        this.end = end;
    }

    Quaternion Rotation
    {
        get => local ? turned.LocalRotation : turned.Rotation;
        set
        {
            if (local)
                turned.LocalRotation = value;
            else
                turned.Rotation = value;
        }
    }

    public override Tween From(Vector3 value) => From(Maths.FromEuler(value));

    public override Tween From(Quaternion value)
    {
        // Kept for ReadStart and also applied at once, so the object has this rotation even before
        // the tween begins.
        from = value;
        Rotation = value;
        return this;
    }

    /// <summary>
    /// A relative turn counts its full angles: (0, 720, 0) is 720 long, although it ends where it
    /// began.
    /// </summary>
    private protected override float Distance => relative ? angles.Length() : Maths.Angle(start, goal);

    private protected override void ReadStart()
    {
        start = from ?? Rotation;
        goal = end();
    }

    private protected override void Show(double seconds, long run)
    {
        float share = Eased(Share(seconds));
        // Relative turns add to the Euler angles and ignore the goal: (0, 360, 0) at share 0.5
        // adds 180 to the second angle. The others take the goal itself at share 1, so Slerp's
        // rounding can't leave them slightly off.
        if (relative)
            Rotation = Maths.FromEuler(Maths.ToEuler(start) + angles * share);
        else
            Rotation = share == 1 ? goal : Quaternion.Slerp(start, goal, share);
    }
}
