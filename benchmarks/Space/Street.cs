/*
 * Builds the surroundings that the physics and navigation figures share. Build lines up segments
 * along z, each made of 93 boxes: ground, two side walls, four cross walls in two halves and 82
 * props. Soldiers adds 20 ragdolls near the start and hands them to the caller.
 */
using System.Numerics;
using Duskline.Engine;

namespace Duskline.Benchmarks;

/// <summary>Segments of 24 × 60 m with walls, gaps and some eighty props to hide behind.</summary>
static class Street
{
    const int Ground = 6;
    const int Obstacle = 7;

    public static void Build(int segments)
    {
        // A seed for each segment makes them differ from one another but come out the same in
        // every run.
        for (int i = 0; i < segments; i++)
            Segment(new(0, 0, 60 * i), new Random(i + 1));
    }

    static void Segment(Vector3 start, Random chance)
    {
        float Any(float from, float to) => from + (to - from) * chance.NextSingle();
        // Its centre lies half its height below zero, so the surface is at y 0.
        Box(start + new Vector3(0, -0.5f, 30), new(24, 1, 60), Ground);
        Box(start + new Vector3(-11.8f, 2, 30), new(0.4f, 4, 60), Obstacle);
        Box(start + new Vector3(11.8f, 2, 30), new(0.4f, 4, 60), Obstacle);
        for (int wall = 1; wall <= 4; wall++)
        {
            // The middle of a passage 3 m wide. With a gap at 2, the left half reaches from -11.6
            // to 0.5 and the right one from 3.5 to 11.6.
            float gap = Any(-7, 7);
            float left = gap + 10.1f;
            float right = 10.1f - gap;
            Box(start + new Vector3(-11.6f + left / 2, 1.5f, 12 * wall), new(left, 3, 0.3f), Obstacle);
            Box(start + new Vector3(11.6f - right / 2, 1.5f, 12 * wall), new(right, 3, 0.3f), Obstacle);
        }
        for (int prop = 0; prop < 82; prop++)
        {
            // The order of the draws decides the layout: one more or one fewer changes everything
            // after it in the segment.
            var size = new Vector3(Any(0.4f, 2.2f), Any(0.8f, 1.6f), Any(0.3f, 1.2f));
            var place = new Vector3(Any(-10.5f, 10.5f), size.Y / 2, Any(1, 59));
            Box(start + place, size, Obstacle, prop % 3 == 0 ? Any(0, 180) : 0);
        }
    }

    static void Box(Vector3 place, Vector3 size, int layer, float yaw = 0)
    {
        var o = World.New("Box");
        o.LocalPosition = place;
        o.LocalEuler = new(0, yaw, 0);
        o.Layer = layer;
        o.Add<BoxCollider>().Size = size;
    }

    public static List<Ragdoll> Soldiers()
    {
        var model = Model.Load(Path.Combine(ContentFolder.Path!, "models", "raider.glb"));
        var soldiers = new List<Ragdoll>();
        for (int i = 0; i < 20; i++)
        {
            var soldier = World.New("Soldier");
            // Four rows of five; soldier 7 stands at x 0, z 6.
            soldier.LocalPosition = new(i % 5 * 3 - 6, 0, 4 + i / 5 * 2);
            model.AddNodes(soldier);
            soldiers.Add(soldier.Add<Ragdoll>());
        }
        return soldiers;
    }
}
