/*
 * Checks how bodies and ragdolls move in a physics yard: falling, pushes, drag, frozen axes, thin
 * obstacles and dead soldiers. A test builds its objects, sets a speed or pushes, advances time
 * with yard.Frames at 60 frames a second and then looks at positions and speeds. Crate, Floating
 * and Soldier build the parts. Expected values are worked out from mass, time and distance, so
 * changing a helper's numbers changes what the tests must expect.
 */
using Duskline.Engine.Tests.Animation;

namespace Duskline.Engine.Tests;

public sealed class BodyTests : IDisposable
{
    readonly Yard yard = new();

    public void Dispose() => yard.Dispose();

    static Body Crate(Vector3 place, float size = 0.5f)
    {
        var body = Yard.Box(place, new(size)).Object.Add<Body>();
        // The speeds expected of pushes are worked out with these 2 kg.
        body.Mass = 2;
        return body;
    }

    /// <summary>
    /// A crate without gravity or angular drag, so that what changes its motion is what the test
    /// does to it.
    /// </summary>
    static Body Floating(Vector3 place)
    {
        var body = Crate(place);
        body.UseGravity = false;
        body.AngularDrag = 0;
        return body;
    }

    [Fact]
    public void Crate_falls_rests_on_the_ground_and_wakes_when_the_ground_goes()
    {
        var floor = Yard.Floor();
        var crate = Crate(new(0, 3, 0));
        yard.Frames(300);
        // Half of its 0.5 m size puts the centre at 0.25 when it rests; the range allows for
        // slight sinking.
        Assert.InRange(crate.Object.Position.Y, 0.23f, 0.26f);
        // It must be asleep first, or the fall below would not show that losing the ground wakes
        // it.
        Assert.True(crate.IsSleeping);
        World.Destroy(floor.Object);
        yard.Frames(30);
        Assert.InRange(crate.Object.Position.Y, -2, -0.3f);
    }

    [Fact]
    public void Pushes_change_speed_by_the_promised_amounts()
    {
        // Reads the speed straight after the push, before any frame has run. The crate is then
        // destroyed and a frame passes, so that the next one finds the place empty.
        void Check(string what, float expected, Action<Body> push)
        {
            var body = Floating(new(0, 5, 0));
            push(body);
            Assert.True(MathF.Abs(body.Velocity.X - expected) < 1e-3f, $"{what}: {body.Velocity.X}");
            World.Destroy(body.Object);
            yard.Frames(1);
        }
        // 150 N for 0.02 s on 2 kg give 1.5 m/s.
        Check("force: 0.02 s long", 1.5f, b => b.AddForce(new(150, 0, 0)));
        // An impulse is divided by the mass, 10 / 2 = 5; VelocityChange in the next check is not,
        // and gives the full 10.
        Check("impulse", 5, b => b.AddForce(new(10, 0, 0), ForceMode.Impulse));
        Check("speed", 10, b => b.AddForce(new(10, 0, 0), ForceMode.VelocityChange));
        // 1000 / 2 would be 500 m/s, but the body's speed limit holds it at 30.
        Check("no faster than its limit", 30, b => b.AddForce(new(1000, 0, 0), ForceMode.Impulse));
        // The near side of the crate is 2 m from the centre, half of the radius.
        Check("explosion", 5, b => b.AddExplosionForce(20, new(-2.25f, 5, 0), 4, 0, ForceMode.Impulse));
        // With a radius of 2 the near side lies right on the edge, where nothing of the force is
        // left.
        Check(
            "out of its reach",
            0,
            b => b.AddExplosionForce(20, new(-2.25f, 5, 0), 2, 0, ForceMode.Impulse)
        );
        // The push must be dropped, not saved up until the body can move again.
        Check(
            "kinematic",
            0,
            b =>
            {
                b.IsKinematic = true;
                b.AddForce(new(10, 0, 0), ForceMode.Impulse);
                b.IsKinematic = false;
            }
        );
    }

    [Fact]
    public void Drag_frozen_axes_and_a_new_place_are_obeyed()
    {
        var body = Floating(new(0, 5, 0));
        body.Drag = 6;
        body.Velocity = new(10, 0, 0);
        yard.Frames(1);
        // Drag 6 takes a tenth of the speed in one frame: 10 × (1 - 6 / 60) = 9.
        Assert.Equal(9, body.Velocity.X, 0.01f);

        body.Drag = 0;
        body.FreezeAxes = Axes.MoveX | Axes.Turn;
        body.Velocity = new(10, 0, 10);
        body.AddTorque(new(0, 50, 0), ForceMode.Impulse);
        yard.Frames(3);
        float x = body.Object.Position.X;
        float z = body.Object.Position.Z;
        yard.Frames(30);
        Assert.Equal(x, body.Object.Position.X, 0.001f);
        // 30 frames are half a second, so 10 m/s along the free axis make 5 m, while X stays where
        // it was.
        Assert.Equal(z + 5, body.Object.Position.Z, 0.05f);
        // W of 1 means not turned. The sign is dropped because a quaternion and its negative are
        // the same rotation.
        Assert.Equal(1, MathF.Abs(body.Object.Rotation.W), 0.0001f);

        // Setting the object's position moves the body too and keeps its speed: one frame later it
        // is about 0.17 m further along Z.
        body.Object.Position = new(50, 20, 50);
        yard.Frames(1);
        Assert.InRange(body.Object.Position.Z, 49.9f, 50.4f);
        Assert.Equal(10, body.Velocity.Z, 0.01f);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Only_a_fast_body_is_stopped_by_a_thin_plate(bool fast)
    {
        Yard.Box(new(0, 5, 10), new(4, 4, 0.04f));
        var magazine = Crate(new(0, 5, 0), 0.08f);
        magazine.UseGravity = false;
        magazine.Fast = fast;
        // At 30 m/s it covers 0.5 m a frame, far more than the plate's 0.04 m, so without Fast it
        // can be in front of it in one step and behind it in the next.
        magazine.Velocity = new(0, 0, 30);
        yard.Frames(60);
        Assert.Equal(fast, magazine.Object.Position.Z < 10);
    }

    [Fact]
    public void Ignored_ground_no_longer_carries_what_lies_on_it()
    {
        var floor = Yard.Floor();
        var crate = Crate(new(0, 0.3f, 0));
        yard.Frames(200);
        // The crate has come to rest by now, and ignoring the floor must set it falling again; a
        // second of free fall is about 4.9 m.
        Physics.IgnoreCollision(crate.Get<Collider>()!, floor);
        yard.Frames(60);
        Assert.InRange(crate.Object.Position.Y, -20, -1);
    }

    [Fact]
    public void The_same_fall_ends_the_same_way()
    {
        // Builds a whole yard of its own and disposes it, so that the two runs start from the same
        // state.
        List<Vector3> Fall()
        {
            using var yard = new Yard();
            Yard.Floor();
            Crate(new(0, 0.4f, 0.5f), 0.8f);
            var ragdoll = Soldier(default).Ragdoll;
            yard.Frames(2);
            ragdoll.Release();
            ragdoll.Push(ragdoll.Colliders[2], new(1, 0, 5), new(0, 1.6f, 0));
            yard.Frames(150);
            return [.. ragdoll.Bodies.Select(b => b.Object.Position)];
        }
        // Compared without tolerance: anything that makes the order of the calculation differ
        // between runs fails here.
        Assert.Equal(Fall(), Fall());
    }

    /// <summary>
    /// The model's nodes are added before the Ragdoll, so the bones are in place when it arrives.
    /// </summary>
    static (SceneObject Soldier, Ragdoll Ragdoll) Soldier(Vector3 place)
    {
        var soldier = Yard.At(place);
        ModelTests.Load("raider").AddNodes(soldier);
        return (soldier, soldier.Add<Ragdoll>());
    }

    [Fact]
    public void Dead_soldier_falls_lies_on_the_ground_and_stays_whole()
    {
        Yard.Floor();
        var (soldier, ragdoll) = Soldier(new(3, 0, 5));
        Assert.Equal(11, ragdoll.Colliders.Count);
        yard.Frames(2);
        // Finds the collider to push as a shot would: from in front, 1 m up, looking at layer 8
        // alone.
        Assert.True(
            Physics.Raycast(new(3, 1, -5), Vector3.UnitZ, 20, Layers.Of(8), out var hit)
        );
        var bones = ragdoll.Bodies.Select(b => b.Object).ToList();
        // Measured before the release, to be compared with the same distances after the fall.
        var lengths = Lengths();

        ragdoll.Release();
        Assert.InRange(ragdoll.Bodies.Sum(b => b.Mass), 10, 12);
        ragdoll.Push(hit.Collider, new(0, 0, 10), hit.Point);
        yard.Frames(60);
        yard.Frames(330);
        // 390 frames are 6.5 s; by then the ragdoll has ended its release by itself.
        Assert.False(ragdoll.IsReleased, "held after 6 s");
        // He stood at z = 5 and was pushed along +Z, so he must lie further that way, but not be
        // flung beyond 8.
        Assert.InRange(ragdoll.Colliders[0].Object.Position.Z, 5.2f, 8);
        Assert.All(bones, bone => Assert.InRange(bone.Position.Y, 0, 0.5f));
        Assert.All(Lengths().Zip(lengths), p => Assert.Equal(p.Second, p.First, 0.02f));

        // Upper arm to forearm and thigh to shin: joints hold together.
        float[] Lengths() =>
            [
                .. new[] { ("upperarm.L", "forearm.L"), ("thigh.R", "shin.R"), ("pelvis", "thigh.L") }.Select(
                    p =>
                        Vector3.Distance(
                            soldier.FindBelow(p.Item1)!.Position,
                            soldier.FindBelow(p.Item2)!.Position
                        )
                ),
            ];
    }

    [Fact]
    public void Who_dies_against_a_wall_is_not_thrown_into_the_sky()
    {
        Yard.Floor();
        var (_, ragdoll) = Soldier(default);
        yard.Frames(2);
        ragdoll.Release();
        // 30 m/s straight up would carry a free body some 46 m high. After 6.5 s he has to lie on
        // the ground.
        foreach (var body in ragdoll.Bodies)
            body.Velocity = new(0, 30, 0);
        yard.Frames(390);
        Assert.InRange(ragdoll.Colliders[0].Object.Position.Y, 0, 0.5f);
    }
}
