using Duskline.Framework;

namespace Duskline.Tests.Toolkit;

public class LooseThingTests
{
    static Body Thing(string tag, Vector3 place, int colliders = 1)
    {
        var thing = World.New(tag);
        thing.Tag = tag;
        thing.Position = place;
        for (int i = 0; i < colliders; i++)
            World.New($"Part {i}", thing).Add<SphereCollider>();
        return thing.Add<Body>();
    }

    [Fact]
    public void An_explosion_pushes_once_for_each_collider_and_only_whom_it_should()
    {
        using var game = new TestHost();
        var simple = Thing("Can", new(2, 0, 0));
        var twice = Thing("Can", new(-2, 0, 0), colliders: 2);
        var box = Thing("Box", new(0, 0, 2));
        var far = Thing("Can", new(0, 0, -9));
        World.New("Post").Add<SphereCollider>();
        var blast = World.New("Blast").Add<KVR_AddExplosionForce>();
        blast.SetRadius(4);
        blast.SetPower(100);

        blast.TagSelection = "Can";
        blast.AddExplosionForceOnlyTag(blast.Object);
        Assert.Equal(2, twice.Velocity.Length() / simple.Velocity.Length(), 3);
        Assert.Equal((default, default), (box.Velocity, far.Velocity));

        blast.AddExplosionForce(blast.Object);
        Assert.True(box.Velocity is { Y: > 0, Z: > 0 });

        var before = simple.Velocity;
        blast.colliders = [box.Object.GetInChildren<Collider>()!];
        blast.AddExplosionForceOnlyTheseColliders(blast.Object);
        Assert.Equal(before, simple.Velocity);
    }

    [Fact]
    public void Only_the_last_freeze_holds()
    {
        using var game = new TestHost();
        var control = World.New("Control").Add<KVR_RigidbodyControl>();
        control.VelocityZero(); // nothing to control yet
        var body = Thing("Can", default);
        control.SetCurrentRigidbody(body.Object);
        control.FreezeRotate();
        control.FreezePositionCoordinate(1);
        Assert.Equal(Axes.MoveY, body.FreezeAxes);
        control.FreezeRotationCoordinate(2);
        control.FreezeRotationCoordinate(3);
        Assert.Equal(Axes.TurnZ, body.FreezeAxes);
        control.FreezeAllOrNone(false);

        var push = control.Object.Add<KVR_AddForce>();
        push.SetRigidbody(body);
        push.SetSpeed(50);
        push.SetDirection(Vector3.UnitX);
        push.AddForceThis();
        Assert.Equal(0, body.Velocity.X);
        push.SetObject(body.Object);
        push.AddForceThis();
        Assert.Equal(1, body.Velocity.X, 3); // 50 N for 0.02 s
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Things_fall_through_a_floor_that_they_ignore(bool ignored)
    {
        using var game = new TestHost();
        var floor = World.New("Floor").Add<BoxCollider>();
        floor.Size = new(10, 0.5f, 10);
        var ball = Thing("Ball", new(0, 1, 0));
        var ignore = World.New("Ignore");
        ignore.SetActive(false);
        var between = ignore.Add<KVR_CollisionIgnore>();
        (between.Source, between.Target, between.AwakeActive) = ([ball.Object], [floor.Object], ignored);
        ignore.SetActive(true);
        game.Run(1);
        Assert.Equal(ignored, ball.Object.Position.Y < 0);
    }
}
