namespace Duskline.Engine;

/// <summary>Brings the left hand to the gun's grip, wherever the gun has been turned.</summary>
public sealed class ArmIK : BoneSolver
{
    /// <summary>Place and turn of the hand's bone when it holds.</summary>
    public SceneObject? Target;
    public float PositionWeight = 1;
    public float RotationWeight = 1;

    /// <summary>Degrees by which the elbow is turned about the line from shoulder to hand.</summary>
    public float Swivel;

    /// <summary>Upper arm, forearm and hand; none named = the left ones.</summary>
    public SceneObject[] Bones = [];

    float upper,
        fore;

    /// <summary>Degrees that the shoulder gives way.</summary>
    const float MostStretch = 25;

    /// <summary>Never quite straight: the elbow would flip from side to side.</summary>
    float Longest => (upper + fore) * 0.998f;

    internal override int Rank => 3;

    protected internal override void Awake() => Bones = Named(Bones, "upperarm.L", "forearm.L", "hand.L");

    protected internal override void OnEnable()
    {
        base.OnEnable();
        if (Bones.Length != 3)
            return;
        upper = Vector3.Distance(Bones[0].Position, Bones[1].Position);
        fore = Vector3.Distance(Bones[1].Position, Bones[2].Position);
    }

    internal override void Solve()
    {
        if (Bones.Length != 3 || !Target.Alive() || PositionWeight <= 0 && RotationWeight <= 0)
            return;
        var (arm, forearm, hand) = (Bones[0], Bones[1], Bones[2]);
        var wanted = Maths.Slerp(hand.Rotation, Target.Rotation, RotationWeight);
        if (PositionWeight > 0)
            Reach(arm, forearm, hand, Maths.Lerp(hand.Position, Target.Position, PositionWeight));
        if (RotationWeight > 0)
            hand.Rotation = wanted;
    }

    // A grip that is just too far away pulls the shoulder forward, as it would a man's.
    void Stretch(SceneObject arm, Vector3 goal)
    {
        float missing = Vector3.Distance(arm.Position, goal) - Longest;
        if (missing <= 0 || !arm.Parent.Alive())
            return;
        var (collar, joint) = (arm.Parent!, arm.Parent!.Position);
        var now = arm.Position - joint;
        float degrees = Math.Min(
            missing / Math.Max(now.Length(), 0.05f) * Maths.RadiansToDegrees,
            MostStretch
        );
        var turn = Maths.RotateTowards(Quaternion.Identity, Maths.FromTo(now, goal - joint), degrees * 1.2f);
        collar.Rotation = turn * collar.Rotation;
    }

    void Reach(SceneObject arm, SceneObject forearm, SceneObject hand, Vector3 goal)
    {
        Stretch(arm, goal);
        Vector3 shoulder = arm.Position,
            elbow = forearm.Position,
            wrist = hand.Position;
        var now = Maths.Normalize(wrist - shoulder);
        var reach = goal - shoulder;
        float length = Math.Clamp(reach.Length(), Math.Abs(upper - fore) + 0.01f, Longest);
        var line = Maths.Normalize(reach);
        if (now == Vector3.Zero || line == Vector3.Zero)
            return;

        // The elbow stays on its side of the arm while the arm turns to its goal.
        var side = Across(elbow - shoulder, now);
        if (side == Vector3.Zero)
            side = Across(-arm.Forward, now);
        var newSide = Vector3.Transform(side, Maths.FromTo(now, line));
        float swivel = Swivel * PositionWeight * Maths.DegreesToRadians;
        newSide = Vector3.Transform(newSide, Quaternion.CreateFromAxisAngle(line, swivel));

        float cos = (upper * upper + length * length - fore * fore) / (2 * upper * length);
        float sin = MathF.Sqrt(Math.Max(1 - cos * cos, 0));
        var newElbow = shoulder + (line * cos + newSide * sin) * upper;
        var newWrist = shoulder + line * length;

        var armTurn = Turn(elbow - shoulder, side, newElbow - shoulder, newSide) * arm.Rotation;
        var foreTurn = Turn(wrist - elbow, side, newWrist - newElbow, newSide) * forearm.Rotation;
        arm.Rotation = armTurn;
        forearm.Rotation = foreTurn;
    }

    static Vector3 Across(Vector3 vector, Vector3 line) =>
        Maths.Normalize(vector - line * Vector3.Dot(vector, line));

    static Quaternion Turn(Vector3 from, Vector3 fromSide, Vector3 to, Vector3 toSide) =>
        Maths.LookRotation(to, toSide) * Quaternion.Conjugate(Maths.LookRotation(from, fromSide));
}
