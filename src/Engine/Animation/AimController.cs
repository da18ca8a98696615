namespace Duskline.Engine;

/// <summary>
/// Hands a target and a weight to the aim solver; a soldier's code then speaks to this one only.
/// </summary>
public sealed class AimController : BoneSolver
{
    public SceneObject? Target;
    public float Weight = 1;
    public AimIK? Ik;

    internal override int Rank => 0;

    protected internal override void Awake()
    {
        if (!Ik.Alive())
            Ik = Object.GetInChildren<AimIK>(true);
    }

    internal override void Solve()
    {
        if (Ik.Alive())
            (Ik.Target, Ik.Weight) = (Target, Weight);
    }
}
