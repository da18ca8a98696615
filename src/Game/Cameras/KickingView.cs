namespace Duskline.Game;

/// <summary>
/// A view that each shot throws up, and that sinks back by itself. What the player aims at stays the same.
/// </summary>
public sealed class KickingView : Component
{
    /// <summary>Sideways parts of the kicks, over and over. Nobody notices the order.</summary>
    static readonly float[] sides = [0.3f, -0.2f, 0.15f, -0.35f, 0.25f, -0.1f];

    /// <summary>Seconds in which most of a kick is gone.</summary>
    public float settleTime = 0.09f;
    Quaternion rest;
    float pitch,
        yaw;
    float pitchSpeed,
        yawSpeed;
    int kicks;

    protected override void Awake() => rest = Object.LocalRotation;

    protected override void OnDisable()
    {
        pitch = yaw = pitchSpeed = yawSpeed = 0;
        Object.LocalRotation = rest;
    }

    /// <summary>As hard as the gun that the player holds.</summary>
    public void Kick()
    {
        if (
            !IsActiveAndEnabled
            || Here.Player?.CurrentGun.OrNull() is not { } gun
        )
            return;
        pitch += gun.Kick;
        yaw += gun.Kick * sides[kicks++ % sides.Length];
        // A new kick does not begin with the way back from the last one.
        pitchSpeed = yawSpeed = 0;
    }

    protected override void LateUpdate()
    {
        if (pitch == 0 && yaw == 0)
            return;
        pitch = Settle(pitch, ref pitchSpeed);
        yaw = Settle(yaw, ref yawSpeed);
        Object.LocalRotation = rest * Maths.FromEuler(new(-pitch, yaw, 0));
    }

    float Settle(float angle, ref float speed) =>
        Math.Abs(angle) < 0.005f ? 0 : Maths.SmoothDamp(angle, 0, ref speed, settleTime, Clock.Delta);
}
