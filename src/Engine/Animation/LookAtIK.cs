namespace Duskline.Engine;

/// <summary>Turns neck and head towards a target.</summary>
public sealed class LookAtIK : BoneSolver
{
    public SceneObject? Target;
    public float Weight = 1;

    /// <summary>From the neck to the head; none named = the usual two.</summary>
    public SceneObject[] Bones = [];

    const float MostDegrees = 70;

    internal override int Rank => 2;

    protected internal override void Awake() => Bones = Named(Bones, "neck", "head");

    internal override void Solve()
    {
        if (Weight <= 0 || !Target.Alive() || Bones.Length == 0)
            return;
        var head = Bones[^1];
        BoneChain.Aim(Bones, head.Position, head.Forward, Target.Position, Math.Min(Weight, 1), MostDegrees);
    }
}
