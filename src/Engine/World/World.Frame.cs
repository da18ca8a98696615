namespace Duskline.Engine;

/// <summary>Places where engine systems hang into the frame, in this order.</summary>
public enum Phase
{
    /// <summary>Answers of assets and web.</summary>
    Completions,
    Input,

    /// <summary>One step of <see cref="World.StepSeconds"/>; 0 to 4 times a frame.</summary>
    PhysicsStep,
    Tweens,
    PathFollowers,
    Animation,
    InverseKinematics,
    Cameras,
    Sound,
    Layout,
    Draw,

    /// <summary>
    /// Not part of a frame: the game ends or starts anew, every object is gone, stores write.
    /// </summary>
    Closing,
}

public sealed partial class World
{
    public const float StepSeconds = 1 / 60f;
    const int MostSteps = 4;

    readonly List<Action>[] actions = [.. Enum.GetValues<Phase>().Select(_ => new List<Action>())];
    double unstepped;

    /// <summary>How far time is between the last physics step and the next, 0 to 1.</summary>
    public float StepFraction => Math.Clamp((float)(unstepped / StepSeconds), 0, 1);

    /// <summary>Calls the action in this phase of every frame, after those that came before it.</summary>
    public void On(Phase phase, Action action) => actions[(int)phase].Add(action);

    /// <summary>One frame. The game relies on exactly this order.</summary>
    public void Frame()
    {
        // 1: what time and other threads brought
        clock.NextFrame();
        clock.RunTimers();
        main.Pump();
        Run(Phase.Completions);

        // 2 to 5: nothing gets Update before Start
        StartWoken();
        Run(Phase.Input);
        StepPhysics();
        StartWoken();

        // 6 to 9: the game decides
        updates.Run();
        timedCalls.Run();
        routines.Continue(Routines.Slot.Frame);
        Run(Phase.Tweens);

        // 10 to 14: bodies and cameras follow
        Run(Phase.PathFollowers);
        Run(Phase.Animation);
        lateUpdates.Run();
        Run(Phase.InverseKinematics);
        Run(Phase.Cameras);
        Run(Phase.Sound);

        // 15 to 17: the picture, without what was destroyed
        RemoveDestroyed();
        Run(Phase.Layout);
        Run(Phase.Draw);

        // 18 and 19: work that needs the finished picture
        routines.Continue(Routines.Slot.EndOfFrame);
        RemoveDestroyed();

        ChangeScene();
    }

    void Run(Phase phase)
    {
        var list = actions[(int)phase];
        for (int i = 0; i < list.Count; i++)
            try
            {
                list[i]();
            }
            catch (Exception error)
            {
                Report(error, phase);
            }
    }

    void StepPhysics()
    {
        // A hair early rather than late: at 60 frames a second rounding must not make steps of 0 and 2.
        const double tolerance = 1e-5;
        unstepped += clock.Delta;
        for (int step = 0; unstepped >= StepSeconds - tolerance; step++)
        {
            if (step == MostSteps)
            {
                unstepped = 0;
                return;
            }
            unstepped -= StepSeconds;
            Run(Phase.PhysicsStep);
            routines.Continue(Routines.Slot.Physics);
        }
    }
}
