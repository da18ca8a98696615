/*
 * Measures a thousand ray casts through a street of three segments with 20 soldiers in it. Prepare
 * draws the rays once, and Run casts the same ones in each call.
 */
using System.Numerics;
using Duskline.Engine;

namespace Duskline.Benchmarks;

sealed class Rays : Figure
{
    readonly (Vector3 From, Vector3 Direction)[] rays = new (Vector3, Vector3)[1000];

    public override string Name => "1,000 nearest rays among 500 colliders";
    public override double GoalMicroseconds => 1000;
    public override double GoalBytes => 0;

    public override void Prepare()
    {
        Street.Build(3);
        Street.Soldiers();
        // The fixed seed gives the same rays each time, so that results can be compared.
        var chance = new Random(2);
        // Starts spread over x -10 to 10 and the full 180 m, at a height of 1.5; the slope part
        // stays between -0.1 and 0.2.
        for (int i = 0; i < rays.Length; i++)
            rays[i] = (
                new(chance.NextSingle() * 20 - 10, 1.5f, chance.NextSingle() * 180),
                new(
                    chance.NextSingle() * 2 - 1,
                    chance.NextSingle() * 0.3f - 0.1f,
                    chance.NextSingle() * 2 - 1
                )
            );
    }

    public override void Run()
    {
        foreach (var (from, direction) in rays)
            Physics.Raycast(from, direction, 100, Layers.Default, out _);
    }
}
