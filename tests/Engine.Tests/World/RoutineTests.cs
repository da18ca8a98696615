/*
 * Checks routines, which are iterators that yield a Wait for each pause, and the timed calls made
 * with Later. Both belong to a component: here the owner, a Quiet without callbacks, so the Diary
 * holds only what the routines and calls write. Run carries a routine to its first unfinished wait
 * at once, and the frames or seconds run afterwards carry it on. Several tests then stop, disable,
 * deactivate or destroy the owner to see what ends with it.
 */
namespace Duskline.Engine.Tests;

public sealed class RoutineTests : IDisposable
{
    readonly TestHost game = new();
    /// <summary>
    /// Must stay below the host: fields are set in the order they are written, and World.New needs
    /// the host's world.
    /// </summary>
    readonly Quiet owner = World.New("Owner").Add<Quiet>();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Runs_to_its_first_wait_inside_the_call_and_loses_no_frame_on_what_is_already_true()
    {
        IEnumerator<Wait> Steps()
        {
            Diary.Write("a");
            // This wait and the next are already over, so the routine passes both inside Run and
            // reaches "b". Even zero seconds, however, last until the next frame.
            yield return Wait.Until(() => true);
            yield return Wait.For(Task.CompletedTask);
            Diary.Write("b");
            yield return Wait.Seconds(0);
            Diary.Write("c");
        }
        var routine = owner.Run(Steps());
        Assert.Equal("a b", Diary.Read());
        game.Frames(1);
        Assert.Equal("c", Diary.Read());
        Assert.True(routine.Done);
    }

    [Fact]
    public void Waits_of_one_frame_end_in_the_order_they_began()
    {
        IEnumerator<Wait> Late()
        {
            yield return Wait.Seconds(0.1f);
            yield return Wait.Seconds(0.1f);
            Diary.Write("began second");
        }
        IEnumerator<Wait> Early()
        {
            yield return Wait.Seconds(0.2f);
            Diary.Write("began first");
        }
        // Both end at 0.2 s. Late was started first, but its last wait began only at 0.1 s, while
        // Early's began at 0, so Early goes first.
        owner.Run(Late());
        owner.Run(Early());
        game.Run(0.3f);
        Assert.Equal("began first began second", Diary.Read());
    }

    [Fact]
    public void Stopping_cleans_up_from_the_inside_out_and_leaves_independent_ones_alone()
    {
        IEnumerator<Wait> Inner()
        {
            try
            {
                yield return Wait.Seconds(99);
            }
            finally
            {
                Diary.Write("inner");
            }
        }
        IEnumerator<Wait> Independent()
        {
            yield return Wait.Seconds(0.1f);
            Diary.Write("independent");
        }
        IEnumerator<Wait> Outer()
        {
            try
            {
                // This one runs on the World.Host, so stopping the outer routine ends only the
                // waiting for it. Inner is handed over as a bare iterator and so is part of the
                // outer one.
                yield return Wait.For(World.Host.Run(Independent()));
                yield return Wait.For(Inner());
            }
            finally
            {
                Diary.Write("outer");
            }
        }
        var first = owner.Run(Outer());
        var second = owner.Run(Outer());
        // Still waiting for the independent routine, so Inner has not begun and only the outer
        // finally block runs.
        first.Stop();
        Assert.Equal("outer", Diary.Read());
        // Both independent routines finish at 0.1 s, also the one whose outer routine was stopped.
        // The second outer routine then goes on into Inner.
        game.Run(0.2f);
        Assert.Equal("independent independent", Diary.Read());
        World.Destroy(owner.Object);
        game.Frames(1);
        Assert.Equal("inner outer", Diary.Read());
        Assert.True(second.Done);
        // Stopping a finished routine does nothing.
        second.Stop();
    }

    [Fact]
    public void Lives_as_long_as_its_object_is_active()
    {
        IEnumerator<Wait> Count()
        {
            while (true)
            {
                Diary.Write("x");
                yield return Wait.Frame;
            }
        }
        owner.Run(Count());
        // Disabling the component does not stop its routines: one "x" comes inside Run and two
        // more from the frames.
        owner.Enabled = false;
        game.Frames(2);
        Assert.Equal("x x x", Diary.Read());
        // Deactivating the object ends the routine for good; switching it on again does not bring
        // it back.
        owner.Object.SetActive(false);
        owner.Object.SetActive(true);
        game.Frames(2);
        Assert.Equal("", Diary.Read());

        owner.Object.SetActive(false);
        // On an inactive object Run gives back a routine that is already done, without running any
        // of its body, and logs why.
        Assert.True(owner.Run(Count()).Done);
        Assert.Equal("", Diary.Read());
        Assert.True(game.Log.Has("no routine can start"));
    }

    [Fact]
    public void May_stop_itself_and_fail_without_harm()
    {
        game.Log.Expect("oops");
        Routine? own = null;
        IEnumerator<Wait> StopsItself()
        {
            yield return Wait.Frame;
            // Run has returned by now, so own is set; that is why the routine waits a frame first.
            // After Stop the code still runs on to its next yield, but is not resumed from there.
            own!.Stop();
            Diary.Write("still here");
            yield return Wait.Frame;
            Diary.Write("never");
        }
        IEnumerator<Wait> Fails()
        {
            // The condition throws, not the body. That ends this routine alone, and it counts as
            // done.
            yield return Wait.Until(() => throw new InvalidOperationException("oops"));
        }
        own = owner.Run(StopsItself());
        var failing = owner.Run(Fails());
        game.Frames(3);
        Assert.Equal("still here", Diary.Read());
        Assert.True(own.Done && failing.Done);
    }

    [Fact]
    public void Takes_no_step_more_once_its_object_is_destroyed()
    {
        IEnumerator<Wait> Steps()
        {
            // From here the owner counts as destroyed with its parent. The wait below is already
            // over, but the routine must not pass it, so "on" is not written inside Run.
            World.Destroy(owner.Object.Parent);
            yield return Wait.Until(() => true);
            Diary.Write("on");
            yield return Wait.Frame;
        }
        // The parent has to be in place before Run, because the first step destroys it.
        owner.Object.SetParent(World.New("Home"));
        owner.Run(Steps());
        Assert.Equal("", Diary.Read());
        // Moved out in time it lives, and goes on where it was.
        owner.Object.SetParent(null);
        game.Frames(2);
        Assert.Equal("on", Diary.Read());
    }

    [Fact]
    public void Real_time_waits_go_on_while_the_game_is_held()
    {
        IEnumerator<Wait> Steps(Wait wait, string entry)
        {
            yield return wait;
            Diary.Write(entry);
        }
        owner.Run(Steps(Wait.Seconds(0.1f), "game"));
        owner.Run(Steps(Wait.Physics, "physics"));
        owner.Run(Steps(Wait.RealSeconds(0.1f), "real"));
        owner.Later("real", 0.2f, () => Diary.Write("real call"), realTime: true);
        // Half a second passes for real-time waits only. Game time and physics stand still, so the
        // other two routines end only after the hold.
        using (World.Clock.Hold("settings"))
            game.Run(0.5f);
        Assert.Equal("real real call", Diary.Read());
        game.Run(0.5f);
        Assert.Equal("physics game", Diary.Read());
    }

    [Fact]
    public void Timed_calls_repeat_can_be_taken_back_and_end_with_disabling()
    {
        // Within 0.35 s this comes at 0.1, 0.2 and 0.3, with "once" at 0.25 before the third.
        owner.Later("tick", 0.1f, () => Diary.Write("tick"), every: 0.1f);
        owner.Later("once", 0.25f, () => Diary.Write("once"));
        owner.Later("gone", 0.1f, () => Diary.Write("gone"));
        owner.Later("gone", 0.2f, () => Diary.Write("gone"));
        // Takes back both calls with that name.
        owner.CancelLater("gone");
        game.Run(0.35f);
        Assert.Equal("tick tick once tick", Diary.Read());
        // Unlike a routine, a timed call ends when its component is disabled, and enabling it
        // again does not bring it back.
        owner.Enabled = false;
        owner.Enabled = true;
        game.Run(0.5f);
        Assert.Equal("", Diary.Read());
    }
}
