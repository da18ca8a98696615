/*
 * Runs an Animator on a soldier made of two objects, Ears on the parent and the Animator with the
 * bones on the child, and checks states, blends, clip events and root motion. A new instance
 * serves each test, so the game, the soldier and the list of heard events start fresh, while the
 * two loaded models are shared. Most tests build states, join them with Layer and Controller, pass
 * the result to Play, then set parameters and run frames before they look at the state, the events
 * or the bones.
 */
namespace Duskline.Engine.Tests.Animation;

public sealed class AnimatorTests : IDisposable
{
    /// <summary>Hears the clip events.</summary>
    sealed class Ears : Component
    {
        public readonly List<string> Heard = [];

        /// <summary>
        /// Controllers name these methods as text in their Events, so a rename here has to be made
        /// there too. "ReloadEnd(30)" arrives with magazine = 30 and is heard as "reload 30".
        /// </summary>
        void Shot() => Heard.Add("shot");

        void ReloadEnd(int magazine) => Heard.Add("reload " + magazine);

        void Step() => Heard.Add("step");
    }

    static readonly Model clips = ModelTests.Load("human_clips");
    static readonly Model hero = ModelTests.Load("hero");

    readonly TestHost game = new();
    readonly SceneObject soldier;
    readonly Ears ears;
    readonly Animator animator;

    public AnimatorTests()
    {
        // The Animator goes on the child, so an event has to find its method on a component
        // further up, and root motion can move the model without its parent.
        soldier = World.New("Soldier");
        ears = soldier.Add<Ears>();
        var body = World.New("Body", soldier);
        hero.AddNodes(body);
        animator = body.Add<Animator>();
    }

    public void Dispose() => game.Dispose();

    /// <summary>
    /// Checks for faults twice: those the controller finds in itself, and those the animator finds
    /// once it has the controller. A misspelt name then fails here and not as a puzzling result
    /// later.
    /// </summary>
    void Play(AnimationController controller)
    {
        Assert.Empty(controller.Faults);
        animator.Controller = controller;
        Assert.Empty(animator.Faults());
    }

    static AnimationLayer Layer(params (string, AnimationState)[] states) =>
        new() { States = states.ToDictionary(s => s.Item1, s => s.Item2) };

    /// <summary>
    /// Layers are named by their place, "Layer 0", "Layer 1" and so on, and SetLayerWeight in the
    /// tests counts in the same order.
    /// </summary>
    static AnimationController Controller(
        Dictionary<string, string> parameters,
        params AnimationLayer[] layers
    ) =>
        new()
        {
            Clips = clips,
            Parameters = parameters,
            Layers = layers.Select((l, i) => (l, i)).ToDictionary(x => "Layer " + x.i, x => x.l),
        };

    /// <summary>
    /// Rate 18 plays the 0.6 s loop in 0.033 s, which is 30 shots a second. Running for 3 / speed
    /// seconds gives 3 s of clip time whatever the speed, so about 90 shots; one more or less is
    /// allowed for the edges. At speed 6 a frame covers three whole loops, and each must still
    /// fire.
    /// </summary>
    [Theory]
    [InlineData(0.25f)]
    [InlineData(1)]
    [InlineData(6)]
    public void Fast_loop_fires_every_shot_however_far_a_frame_goes(float speed)
    {
        var fire = new AnimationState
        {
            Clip = "fire",
            Loop = true,
            Length = 0.6f,
            SpeedBy = "Rate",
            Events = { ["0.05"] = "Shot" },
        };
        Play(Controller(new() { ["Rate"] = "1" }, Layer(("Fire", fire))));
        animator.Set("Rate", 18f); // 30 rounds a second, up to three in a frame
        animator.Speed = speed;
        game.Run(3 / speed);
        Assert.InRange(ears.Heard.Count, 89, 91);
    }

    [Fact]
    public void Reload_ends_once_even_if_the_frame_jumps_past_it_and_the_state_is_left_meanwhile()
    {
        var free = new AnimationState { To = { ["Reload"] = "Reload" } };
        var reload = new AnimationState
        {
            Clip = "idle",
            Length = 1.8f,
            Fade = 0,
            Events = { ["1.7"] = "ReloadEnd(30)" },
            To = { ["Free"] = "end" },
        };
        Play(Controller(new() { ["Reload"] = "trigger" }, Layer(("Free", free), ("Reload", reload))));
        // A layer without weight moves no bone, yet its states must change and its events must
        // fire all the same.
        animator.SetLayerWeight(0, 0);
        animator.SetTrigger("Reload");
        game.Frames(1);
        Assert.Equal("Reload", animator.State());
        // The change of state has used up the trigger.
        Assert.False(animator.GetBool("Reload"));
        // One frame now covers 200 / 60 = 3.3 s, past both the event at 1.7 s and the end at 1.8
        // s. The event must fire although the same jump also leads out of the state, and only once
        // over three frames.
        animator.Speed = 200;
        game.Frames(3);
        Assert.Equal("Free", animator.State());
        Assert.Equal(["reload 30"], ears.Heard);
    }

    [Fact]
    public void One_change_a_frame_with_those_of_every_state_first_and_triggers_that_wait()
    {
        var a = new AnimationState { Clip = "idle", To = { ["B"] = "Go and not Stop or Speed > 2" } };
        var b = new AnimationState { Clip = "run", To = { ["A"] = "Back" } };
        var layer = Layer(("A", a), ("B", b), ("Fall", new AnimationState { Clip = "death" }));
        // Fall has no way in from A or B; only this rule, which holds in any state, leads there.
        layer.Any["Fall"] = "Dead";
        Play(
            Controller(
                new()
                {
                    ["Go"] = "trigger",
                    ["Back"] = "trigger",
                    ["Stop"] = "true",
                    ["Speed"] = "float",
                    ["Dead"] = "trigger",
                },
                layer
            )
        );
        // Runs a single frame, so that each assertion sees at most one change of state.
        string Next()
        {
            game.Frames(1);
            return animator.State();
        }

        animator.SetTrigger("Go");
        animator.SetTrigger("Back");
        Assert.Equal("A", Next()); // held back by Stop, and the trigger waits
        animator.Set("Stop", false);
        Assert.Equal("B", Next());
        // Back was set before the first frame and had no use in A. It has waited for B, and takes
        // effect a frame after B was entered, not in the same one.
        Assert.Equal("A", Next());
        // Go was used up on the way to B, so nothing leads out of A again.
        Assert.Equal("A", Next());
        // Speed > 2 would now lead from A to B, but the rule for any state is looked at first and
        // Fall wins.
        animator.Set("Speed", 3f);
        animator.SetTrigger("Dead");
        Assert.Equal("Fall", Next());
        Assert.Equal("Fall", Next());

        soldier.SetActive(false); // back to the pool, and out again
        soldier.SetActive(true);
        // Starts again in the first state, not in Fall.
        Assert.Equal("A", Next());
    }

    [Fact]
    public void Masked_layer_moves_only_its_bones_and_an_interrupted_blend_never_jumps()
    {
        // A fade of 0.3 s lasts 18 frames. The loop below turns Run off at 5, on at 9 and off at
        // 14, so each of these changes comes while an earlier blend is still under way.
        var body = Layer(
            ("Idle", new AnimationState { Clip = "idle", Fade = 0.3f, To = { ["Run"] = "Run" } }),
            ("Run", new AnimationState { Clip = "run", Fade = 0.3f, To = { ["Idle"] = "not Run" } })
        );
        var upper = Layer(("Aim", new AnimationState { Clip = "aim" }));
        // The hand hangs below spine2 and follows the aim clip; the feet stay with the body layer.
        upper.Mask = ["spine2"];
        Play(Controller(new() { ["Run"] = "bool" }, body, upper));
        animator.Set("Run", true);

        var (hand, foot, pelvis) = (
            animator.Bone("hand.R")!,
            animator.Bone("foot.L")!,
            animator.Bone("pelvis")!
        );
        game.Frames(1);
        var last = foot.Position;
        float longest = 0;
        for (int i = 0; i < 60; i++)
        {
            if (i is 5 or 9 or 14)
                animator.Set("Run", i == 9);
            game.Frames(1);
            longest = Math.Max(longest, Vector3.Distance(foot.Position, last));
            last = foot.Position;
        }
        Assert.InRange(longest, 0, 0.12f); // a running foot covers 0.1 m in a frame

        var masked = hand.Rotation;
        // Without the upper layer the hand must fall back to the body's pose, by now idle, while
        // the foot stays where it was.
        animator.SetLayerWeight(1, 0);
        game.Frames(1);
        Assert.True(Maths.Angle(masked, hand.Rotation) > 20);
        Assert.True(Vector3.Distance(last, foot.Position) < 0.01f);
        Assert.InRange(pelvis.Position.Y, 0.85f, 1);
    }

    [Fact]
    public void Steps_follow_the_feet_when_walking_is_blended()
    {
        // A key in Events that is no number names a mark in the clips, here "step", where the
        // other tests give a time in seconds. Move chooses the mix: 0 is all idle, 3.8 all run.
        var move = new AnimationState
        {
            By = "Move",
            Clips = { ["0"] = "idle", ["3.8"] = "run" },
            Events = { ["step"] = "Step" },
        };
        Play(Controller(new() { ["Move"] = "float" }, Layer(("Move", move))));
        // Move starts at 0, so two seconds of pure idle must bring no step.
        game.Frames(120);
        Assert.Empty(ears.Heard);
        animator.Set("Move", 3.8f);
        game.Frames(380); // ten double steps of 0.633 s
        Assert.InRange(ears.Heard.Count, 19, 21);
    }

    [Fact]
    public void Root_motion_takes_the_model_along_and_leaves_its_parent()
    {
        // 31 keys 0.05 m apart make 30 gaps, so the clip walks 1.5 m along Z in its one second.
        var way = new Vector3[31];
        for (int i = 0; i < way.Length; i++)
            way[i] = new(0, 0, i * 0.05f);
        var walk = new AnimationClip
        {
            Name = "walk",
            Length = 1,
            Loop = true,
            Tracks = [new("Rig", [], way)],
        };
        var controller = Controller([], Layer(("Walk", new AnimationState { Clip = "walk" })));
        controller.Clips = new Model(clips.Nodes, [], [walk]);
        Play(controller);
        // Turned by 90 degrees, the walk along Z leads along X in the world.
        soldier.LocalEuler = new(0, 90, 0);
        game.Run(1);
        Assert.Equal(Vector3.Zero, animator.Object.Position);
        animator.RootMotion = true;
        // 2.5 s at 1.5 m/s make 3.75 m. The clip starts over on the way, and the model must not be
        // thrown back when it does.
        game.Run(2.5f);
        Assert.True(Vector3.Distance(new(3.75f, 0, 0), animator.Object.Position) < 0.01f);
        Assert.Equal(Vector3.Zero, soldier.Position);
    }

    [Fact]
    public void Controller_names_everything_that_is_wrong_with_it()
    {
        // Each state has its own mistake: A plays an unknown clip and leads to a missing state, B
        // waits for a mark its clip lacks, D takes its speed from an undeclared parameter and
        // can't be reached. All must be reported together, not just the first.
        var bad = Layer(
            ("A", new AnimationState { Clip = "idel", To = { ["C"] = "Go", ["B"] = "end" } }),
            ("B", new AnimationState { Clip = "aim", Events = { ["shot"] = "Shot" } }),
            ("D", new AnimationState { SpeedBy = "Rate" })
        );
        string all = string.Join('\n', Controller([], bad).Faults);
        foreach (string part in new[] { "'idel'", "'C'", "mark 'shot'", "'Rate'", "D: nothing leads" })
            Assert.Contains(part, all);
    }
}
