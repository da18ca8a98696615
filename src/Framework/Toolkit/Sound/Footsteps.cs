namespace Duskline.Framework;

/// <summary>Lets a walker be heard: his clips call it each time a foot comes down.</summary>
public sealed class Footsteps : Component
{
    /// <summary>Knows the ground below him.</summary>
    [Main]
    public KVR_GroundChecker? Ground;
    int step;

    /// <summary>Three heights in turn and the ground's own sounds in turn: no two steps are the same.</summary>
    public void Step()
    {
        step = (step + 1) % 3;
        Ground.OrNull()?.CheckGroundSound(0.02f + 0.05f * step);
    }
}
