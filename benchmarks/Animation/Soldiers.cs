/*
 * Measures one frame with thirty armed soldiers who play layered clips and aim at one shared
 * target. Prepare loads the models, builds a single controller, then puts together each soldier
 * from nodes, rifle, animator and aiming components. Run only advances the frame, so the loading
 * and building stay out of the figure.
 */
using Duskline.Engine;

namespace Duskline.Benchmarks;

sealed class AnimatedSoldiers : Figure
{
    public override string Name => "A frame with 30 animated soldiers who aim";
    public override double GoalMicroseconds => 1000;
    public override double GoalBytes => 0;

    public override void Prepare()
    {
        static Model Load(string name) =>
            Model.Load(Path.Combine(ContentFolder.Path!, "models", name + ".glb"));
        var (body, rifle) = (Load("hero"), Load("rifle"));
        // This one controller goes to all thirty animators, so a change here reaches every
        // soldier. Move stays at 2, between the keys 0 (idle) and 3.8 (run), and so matches
        // neither of them exactly.
        var moves = new AnimationController
        {
            Clips = Load("human_clips"),
            Parameters = { ["Move"] = "2" },
            Layers =
            {
                ["Body"] = new()
                {
                    States =
                    {
                        ["Move"] = new() { By = "Move", Clips = { ["0"] = "idle", ["3.8"] = "run" } },
                    },
                },
                ["Upper"] = new() { Mask = ["spine2"], States = { ["Aim"] = new() { Clip = "aim" } } },
                ["Fire"] = new()
                {
                    Mask = ["spine2"],
                    Additive = true,
                    States =
                    {
                        ["Fire"] = new()
                        {
                            Clip = "fire",
                            Loop = true,
                            Events = { ["0.05"] = "Fire" },
                        },
                    },
                },
            },
        };
        var target = World.New("Target");
        target.LocalPosition = new(2, 1.5f, 20);
        for (int i = 0; i < 30; i++)
        {
            var soldier = World.New("Soldier");
            // One unit apart: x runs from -15 to 14.
            soldier.LocalPosition = new(i - 15, 0, 0);
            soldier.Add<Trigger>();
            // The nodes must be there before the searches below, which look for the hand, the
            // muzzle and the grip among them.
            body.AddNodes(soldier);
            var gun = World.New("Rifle", soldier.FindBelow("hand.R"));
            rifle.AddNodes(gun);
            soldier.Add<Animator>().Controller = moves;
            soldier.Add<AimIK>().Aimed = gun.FindBelow("Muzzle");
            soldier.Add<AimController>().Target = target;
            soldier.Add<LookAtIK>().Target = target;
            soldier.Add<ArmIK>().Target = gun.FindBelow("Grip_L");
        }
    }

    public override void Run() => Frame();

    sealed class Trigger : Component
    {
        int shots;

        /// <summary>
        /// Nothing in this class calls it; its name is the one that the event at 0.05 in the Fire
        /// state carries.
        /// </summary>
        void Fire() => shots++;
    }
}
