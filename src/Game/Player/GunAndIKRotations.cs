namespace Duskline.Game;

/// <summary>Where the left hand holds a gun that needs its own grip. A zero changes nothing.</summary>
public sealed class GunAndIKRotations
{
    public string GunName = "";
    public Vector3 IKPosition;

    /// <summary>Degrees.</summary>
    public Vector3 IKRotation;
}

/// <summary>How far out the left elbow stands with a kind of gun; degrees.</summary>
public sealed class ArmIKShoulderAngle
{
    public GunType gunType;
    public float armIKSwivelOffset;

    /// <summary>While he waits for the fight to begin.</summary>
    public float IdleStartPoseArmSwivelOffset;
}
