/*
 * Checks what is laid over the animated pose: aiming the gun, turning the head, reaching with the
 * left hand, and a scarf that swings. The constructor puts a rifle into the right hand of a
 * soldier and makes a free target; a test then picks a clip with Play if it needs one, adds the
 * solvers, runs frames and measures angles and distances in the world.
 */
namespace Duskline.Engine.Tests.Animation;

public sealed class SolverTests : IDisposable
{
    readonly TestHost game = new();
    readonly SceneObject body;
    readonly SceneObject muzzle;
    readonly SceneObject grip;
    readonly SceneObject target;

    public SolverTests()
    {
        // Off the origin and turned, the body makes local and world coordinates differ, so a
        // solver that mixes them up fails.
        body = World.New("Body");
        body.LocalPosition = new(3, 0.5f, -2);
        body.LocalEuler = new(0, 130, 0);
        ModelTests.Load("hero").AddNodes(body);
        var gun = World.New("Rifle", body.FindBelow("hand.R"));
        ModelTests.Load("rifle").AddNodes(gun);
        muzzle = gun.FindBelow("Muzzle")!;
        grip = gun.FindBelow("Grip_L")!;
        var hold = gun.FindBelow("Grip_R")!;
        // Turns and shifts the rifle by the inverse of its right grip, so that the grip comes to
        // lie on the hand. The rotation has to be set first, because the position is worked out
        // with it.
        gun.LocalRotation = Quaternion.Conjugate(hold.LocalRotation);
        gun.LocalPosition = -Vector3.Transform(hold.LocalPosition, gun.LocalRotation);
        target = World.New("Target");
    }

    public void Dispose() => game.Dispose();

    /// <summary>
    /// Adds a new Animator with a single state, so it is called once in a test.
    /// </summary>
    void Play(string clip)
    {
        body.Add<Animator>().Controller = new AnimationController
        {
            Clips = ModelTests.Load("human_clips"),
            Layers = { ["Body"] = new() { States = { ["Only"] = new() { Clip = clip } } } },
        };
    }

    /// <summary>
    /// The clips differ in stance and the targets in height, side and distance. x, y and z are in
    /// the body's own space: -4, 5, 6 is to the left, high up and ahead.
    /// </summary>
    [Theory]
    [InlineData("aim", 0, 1.4f, 12)]
    [InlineData("aim", 4, 0.3f, 4)]
    [InlineData("aim", -4, 5, 6)]
    [InlineData("idle", 2, 1.5f, 9)]
    [InlineData("lean_right_aim", -1, 1, 20)]
    [InlineData("cover_low_idle", 1, 2, 7)]
    public void Muzzle_meets_its_target_and_both_hands_hold_the_gun(string clip, float x, float y, float z)
    {
        Play(clip);
        var arm = body.Add<ArmIK>(); // added first: the order of work is fixed all the same
        arm.Target = grip;
        var look = body.Add<LookAtIK>();
        var aim = body.Add<AimIK>();
        aim.Aimed = muzzle;
        look.Target = target;
        // AimIK is given only what to aim; the target comes to it through this controller.
        var controller = body.Add<AimController>();
        controller.Target = target;
        target.Position = body.ToWorld(new Vector3(x, y, z));
        game.Frames(40);

        // Angles are in degrees. The muzzle is held to 0.05 and the left hand to 5 mm, although
        // turning the gun also moves the grip the hand must reach.
        Assert.True(Maths.Angle(muzzle.Forward, target.Position - muzzle.Position) < 0.05f);
        Assert.InRange(Vector3.Distance(body.FindBelow("hand.L")!.Position, grip.Position), 0, 0.005f);
        Assert.True(Maths.Angle(body.FindBelow("hand.L")!.Rotation, grip.Rotation) < 0.1f);
        var head = body.FindBelow("head")!;
        Assert.True(Maths.Angle(head.Forward, target.Position - head.Position) < 0.5f);
    }

    [Fact]
    public void Weight_0_changes_nothing_and_half_a_weight_goes_half_the_way()
    {
        Play("aim");
        // 45 degrees to the right of the body's front, far enough for half a weight to be told
        // from none or all.
        target.Position = body.ToWorld(new Vector3(5, 1.4f, 5));
        game.Frames(1);
        float Off() => Maths.Angle(muzzle.Forward, target.Position - muzzle.Position);
        float before = Off();
        var aim = body.Add<AimIK>();
        (aim.Aimed, aim.Target, aim.Weight) = (muzzle, target, 0);
        game.Frames(1);
        // The clip plays on between the two frames, hence the half degree of tolerance.
        Assert.Equal(before, Off(), 0.5f);
        aim.Weight = 0.5f;
        game.Frames(1);
        Assert.InRange(Off(), before * 0.35f, before * 0.65f);
        aim.Weight = 1;
        game.Frames(1);
        Assert.InRange(Off(), 0, 0.05f);
    }

    [Fact]
    public void Bones_belong_to_code_while_the_animator_is_off_and_return_when_it_is_on_again()
    {
        Play("idle");
        game.Frames(2);
        var (shin, animator) = (body.FindBelow("shin.L")!, body.Get<Animator>()!);
        // Taken after the clip has posed the shin, to be compared exactly once the animator is
        // back.
        var place = shin.LocalPosition;
        animator.Enabled = false;
        shin.LocalPosition += new Vector3(0, 1, 0);
        var posed = shin.LocalPosition;
        game.Frames(2);
        Assert.Equal(posed, shin.LocalPosition);
        animator.Enabled = true;
        game.Frames(1);
        Assert.Equal(place, shin.LocalPosition);
    }

    [Fact]
    public void A_scarf_hangs_down_his_back_flies_behind_him_and_lies_on_the_ground_with_him()
    {
        var neck = World.New("Neck", body);
        neck.LocalPosition = new(0, 1.5f, 0);
        // Starts 12 cm behind the neck and points straight back, so the scarf has to fall before
        // it hangs.
        SceneObject first = World.New("First", neck),
            last = World.New("Last", first);
        (first.LocalPosition, first.LocalEuler) = (new(0, 0, -0.12f), new(-90, 0, 0));
        last.LocalPosition = new(0, 0.21f, 0);
        var scarf = body.Add<LooseEnds>();
        (scarf.Worn, scarf.Bones) = (neck, [first, last]);
        // Called only when Worn and Bones are set.
        scarf.Awake();
        game.Frames(90);
        Assert.True(last.Up.Y < -0.95f);
        // Frames go on but no time passes; the scarf must keep its pose with a time step of zero.
        World.Clock.Scale = 0;
        game.Frames(2);
        Assert.True(last.Up.Y < -0.95f); // behind the pause window
        World.Clock.Scale = 1;

        for (int i = 0; i < 90; i++)
        {
            // 4 m/s, at 60 frames a second.
            body.Position += body.Forward * 4 / 60;
            game.Frames(1);
        }
        // The end of the scarf must point within about 45 degrees of straight back.
        Assert.True(Vector3.Dot(last.Up, body.Forward) < -0.7f);

        neck.LocalPosition = new(0, 0.2f, 0);
        neck.LocalEuler = new(90, 0, 0); // on his face
        game.Frames(90);
        var end = last.Position + last.Up * scarf.Length;
        // The ground is at the height of the body's origin; the tip may not sink below it.
        Assert.InRange(body.ToLocal(end).Y, 0, 0.5f);
    }
}
