namespace Duskline.Framework;

/// <summary>Lets a walker be heard: his clips call it each time a foot comes down.</summary>
public sealed class Footsteps : Component
{
    /// <summary>Lowest and highest; a little speed makes the steps differ in pitch.</summary>
    const float Slow = 0.02f,
        Quick = 0.14f;

    /// <summary>Knows the ground below him.</summary>
    [Main]
    public KVR_GroundChecker? Ground;

    public void Step() => Ground.OrNull()?.CheckGroundSound(World.Random.Range(Slow, Quick));
}
