/*
 * Measures a frame under three kinds of steady load: updating components, waiting routines and
 * running tweens. Each Prepare fills the world with one kind, and Run advances a single frame.
 * None of the load ends by itself, so late calls meet as much work as early ones.
 */
using System.Numerics;
using Duskline.Engine;

namespace Duskline.Benchmarks;

sealed class UpdatingComponents : Figure
{
    public override string Name => "A frame with 5,000 updating components";
    public override double GoalMicroseconds => 200;
    public override double GoalBytes => 0;

    public override void Prepare()
    {
        for (int i = 0; i < 5000; i++)
            World.New("Mover").Add<Mover>();
    }

    public override void Run() => Frame();

    sealed class Mover : Component
    {
        float way;

        protected internal override void Update()
        {
            // The position changes in every frame, so the cost of moving an object is part of the
            // figure.
            way += Clock.Delta;
            Object.LocalPosition = new Vector3(way, 0, 0);
        }
    }
}

sealed class WaitingRoutines : Figure
{
    public override string Name => "A frame with 1,000 waiting routines";
    public override double GoalMicroseconds => 100;
    public override double GoalBytes => 0;

    public override void Prepare()
    {
        for (int i = 0; i < 1000; i++)
            World.Host.Run(i % 2 == 0 ? EveryFrame() : Mixed());
    }

    public override void Run() => Frame();

    static IEnumerator<Wait> EveryFrame()
    {
        while (true)
            yield return Wait.Frame;
    }

    static IEnumerator<Wait> Mixed()
    {
        while (true)
        {
            // At 60 frames a second this wait spans three frames, then two other kinds of waiting
            // follow before the round starts again.
            yield return Wait.Seconds(0.05f);
            yield return Wait.EndOfFrame;
            yield return Wait.Physics;
        }
    }
}

sealed class RunningTweens : Figure
{
    public override string Name => "A frame with 500 running tweens";
    public override double GoalMicroseconds => 100;
    public override double GoalBytes => 0;

    public override void Prepare()
    {
        // Without the loops each tween would be over after its 1 s, or 60 frames, and later calls
        // would measure an idle world.
        for (int i = 0; i < 500; i++)
            Tween.Move(World.New("Tile"), Vector3.One, 1).Loops(-1, Loop.Yoyo);
    }

    public override void Run() => Frame();
}
