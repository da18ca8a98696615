namespace Duskline.Game;

/// <summary>Hands speed and direction of a walk to an animation, softly.</summary>
public sealed class LocomotionDriver(Animator animator)
{
    const float Damping = 0.1f;
    float speedVelocity;
    float directionVelocity;

    public void Do(float speed, float direction, float delta)
    {
        Lead("Speed", speed, ref speedVelocity, delta);
        Lead("Direction", direction, ref directionVelocity, delta);
    }

    void Lead(string parameter, float goal, ref float velocity, float delta)
    {
        if (animator.Alive())
            animator.Set(
                parameter,
                Maths.SmoothDamp(animator.GetFloat(parameter), goal, ref velocity, Damping, delta)
            );
    }

    /// <summary>Degrees from where he looks to where he goes; to the right is positive.</summary>
    public static float Direction(SceneObject walker, Vector3 velocity) =>
        Maths.DeltaAngle(walker.Euler.Y, MathF.Atan2(velocity.X, velocity.Z) * Maths.RadiansToDegrees);
}
