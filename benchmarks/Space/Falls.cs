/*
 * Measures frames in which 20 ragdolls fall in a street of three segments. Prepare records how
 * every body stands, and Run advances one frame, throwing the soldiers over again at fixed
 * intervals.
 */
using System.Numerics;
using Duskline.Engine;

namespace Duskline.Benchmarks;

sealed class FallingSoldiers : Figure
{
    /// <summary>Then they get up and fall again; it is the falling that costs.</summary>
    const int Frames = 120;

    List<Ragdoll> soldiers = [];
    readonly List<(SceneObject Bone, Vector3 Place, Quaternion Turn)> standing = [];
    int frame;

    public override string Name => "A frame with 20 falling ragdolls";
    public override double GoalMicroseconds => 1000;

    // The joints and bodies of each new fall.
    public override double GoalBytes => 20_000;

    public override void Prepare()
    {
        Street.Build(3);
        soldiers = Street.Soldiers();
        standing.Clear();
        // Recorded before the first push, because FallAgain puts the bones back to these local
        // places.
        foreach (var soldier in soldiers)
        foreach (var body in soldier.Bodies)
            standing.Add((body.Object, body.Object.LocalPosition, body.Object.LocalRotation));
        frame = 0;
    }

    public override void Run()
    {
        // True for calls 0, 120, 240 and so on, so the very first Run already starts a fall and
        // each lasts 2 s.
        if (frame++ % Frames == 0)
            FallAgain();
        Frame();
    }

    void FallAgain()
    {
        // All are held while their bones are put back, and released only when every pose is
        // restored.
        foreach (var soldier in soldiers)
            soldier.Hold();
        foreach (var (bone, place, turn) in standing)
            (bone.LocalPosition, bone.LocalRotation) = (place, turn);
        foreach (var soldier in soldiers)
        {
            soldier.Release();
            soldier.Push(soldier.Colliders[0], new(0, 2, 9), soldier.Colliders[0].Object.Position);
        }
    }
}
