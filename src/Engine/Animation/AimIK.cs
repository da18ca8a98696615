namespace Duskline.Engine;

/// <summary>Turns spine and arm until the gun points exactly at its target.</summary>
public sealed class AimIK : BoneSolver
{
    /// <summary>What points: the gun, or better its muzzle. It looks along its own +z.</summary>
    public SceneObject? Aimed;
    public SceneObject? Target;
    public float Weight = 1;

    /// <summary>From the hips to the hand; none named = spine and right arm.</summary>
    public SceneObject[] Bones = [];

    /// <summary>Further round no spine turns; the soldier must turn himself.</summary>
    const float MostDegrees = 100;

    internal override int Rank => 1;

    protected internal override void Awake() =>
        Bones = Named(Bones, "spine1", "spine2", "spine3", "clavicle.R", "upperarm.R");

    internal override void Solve()
    {
        if (Weight > 0 && Aimed.Alive() && Target.Alive())
            BoneChain.Aim(
                Bones,
                Aimed.Position,
                Aimed.Forward,
                Target.Position,
                Math.Min(Weight, 1),
                MostDegrees
            );
    }
}
