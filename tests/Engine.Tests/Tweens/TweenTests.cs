/*
 * Plays tweens on one box in a test world and checks positions, callbacks and running state at
 * chosen moments. Nothing moves until the TestHost is told to go on, by a number of frames with
 * Frames or by seconds with Run. Callbacks write words into Diary, and Diary.Read returns the
 * words since the last read and empties it, so a bare call just throws earlier words away. Times
 * are often chosen a little past an end, because time passes in whole frames. Most numeric checks
 * at halfway use Ease.Linear, where progress equals the share of time.
 */
namespace Duskline.Engine.Tests;

public sealed class TweenTests : IDisposable
{
    const float Frame = 1 / 60f;

    readonly TestHost game = new();
    /// <summary>
    /// Field initialisers run in written order, so the host is there before World.New makes the
    /// box.
    /// </summary>
    readonly SceneObject box = World.New("Box");

    float X => box.Position.X;

    public void Dispose() => game.Dispose();

    static void Note(Tween tween, string name = "") =>
        tween
            .OnStart(() => Diary.Write(name + "start"))
            .OnUpdate(() => Diary.Write(name + "update"))
            .OnComplete(() => Diary.Write(name + "complete"));

    [Fact]
    public void Moves_in_the_frame_it_was_made_in_and_lands_exactly()
    {
        Note(Tween.MoveX(box, 1.1f, 3 * Frame).Ease(Ease.Linear));
        Assert.Equal("", Diary.Read());
        game.Frames(1);
        // One of three frames has passed, so a third of the way is done.
        Assert.Equal(1.1f / 3, X, 4);
        Assert.Equal("start update", Diary.Read());
        game.Frames(5);
        Assert.Equal(1.1f, X);
        // Five frames were played but two were left: the last one gives both its update and the
        // completion, and the other three add nothing.
        Assert.Equal("update update complete", Diary.Read());
    }

    [Fact]
    public void Takes_no_time_but_never_finishes_inside_the_call()
    {
        int rounds = 0;
        // Each completion makes the next tween, which has to wait for the next frame. If it ran at
        // once, this would never return. After three frames X is 3 and the fourth tween has been
        // made.
        void Again() => Tween.MoveX(box, ++rounds, 0).OnComplete(Again);
        Again();
        Assert.Equal(0, X);
        game.Frames(3);
        Assert.Equal(3, X);
        Assert.Equal(4, rounds);
    }

    [Fact]
    public void Reads_its_start_after_the_delay_and_holds_a_given_one_during_it()
    {
        Tween.MoveX(box, 1, 1).Relative().Delay(0.5f);
        Tween.Scale(box, 1, 1).From(2).Delay(0.5f);
        // A start given with From is applied at the call, before any frame and in spite of the
        // delay.
        Assert.Equal(new Vector3(2), box.LocalScale);
        game.Run(0.4f);
        // Moved during the delay, so the relative tween must start at 10 and end at 11; a start
        // read at the call would give 1.
        box.Position = new Vector3(10, 0, 0);
        Assert.Equal(new Vector3(2), box.LocalScale);
        game.Run(1.2f);
        Assert.Equal(11, X);
        Assert.Equal(Vector3.One, box.LocalScale);
    }

    /// <summary>
    /// Two yoyo rounds go there and back and end at 0, three end at 5. Zero loops count as one.
    /// </summary>
    [Theory]
    [InlineData(2, Loop.Restart, 5)]
    [InlineData(2, Loop.Yoyo, 0)]
    [InlineData(3, Loop.Yoyo, 5)]
    [InlineData(0, Loop.Restart, 5)]
    public void Loops_end_where_their_last_way_leads(int loops, Loop loop, float end)
    {
        var tween = Tween.MoveX(box, 5, 0.1f).Loops(loops, loop);
        // Stops one frame short of the end: two loops of 0.1 s run for about 0.183 s and must
        // still be going.
        game.Run(0.1f * Math.Max(loops, 1) - Frame);
        Assert.True(tween.IsRunning);
        game.Frames(2);
        Assert.False(tween.IsRunning);
        Assert.Equal(end, X);
    }

    [Fact]
    public void Kill_is_silent_complete_jumps_and_restart_plays_again_with_its_delay()
    {
        var killed = Tween.MoveX(box, 5, 1).Ease(Ease.Linear);
        Note(killed);
        game.Run(0.5f);
        Diary.Read();
        killed.Kill();
        // After Kill, neither Complete nor Restart has any effect: X stays halfway at 2.5 and no
        // callback comes.
        killed.Complete();
        killed.Restart();
        game.Run(1);
        Assert.Equal(2.5f, X, 3);
        Assert.Equal("", Diary.Read());

        var completed = Tween.MoveX(box, 0, 1).Delay(1);
        Note(completed);
        // Still in its delay, the tween jumps to its end and calls start, update and complete
        // once. The second Complete adds nothing.
        completed.Complete();
        completed.Complete();
        Assert.Equal(0, X);
        Assert.Equal("start update complete", Diary.Read());

        completed.Restart();
        // Restart puts the box back at the start value at once, then waits out the delay of one
        // second again.
        Assert.Equal(2.5f, X, 3);
        game.Run(0.9f);
        Assert.Equal(2.5f, X, 3);
        game.Run(1.2f);
        Assert.Equal(0, X);

        var endless = Tween.MoveX(box, 9, 1).Loops(-1);
        game.Run(0.5f);
        // An endless tween has no last value to jump to, so Complete stops it where it is.
        endless.Complete();
        Assert.False(endless.IsRunning);
        Assert.InRange(X, 1, 8);
    }

    [Fact]
    public void Callbacks_may_end_a_tween_or_begin_it_anew()
    {
        // The lambda needs the variable before the tween exists, hence the null to begin with.
        Tween ended = null!;
        ended = Tween
            .MoveX(box, 5, 1)
            .OnUpdate(() => ended.Complete())
            .OnComplete(() => Diary.Write("ended"));
        game.Frames(3);
        // Complete is called from inside the update, yet the completion must come once.
        Assert.Equal("ended", Diary.Read());
        Assert.False(ended.IsRunning);

        Tween killed = null!;
        // Killed in its own start, it must not move X, which stays at 5 from the tween before.
        killed = Tween.MoveX(box, 9, 1).OnStart(() => killed.Kill());
        Tween again = null!;
        again = Tween.MoveY(box, 1, 0.1f).OnComplete(() => again.Restart());
        game.Run(0.5f);
        Assert.Equal(5, X);
        // In 0.5 s the tween of 0.1 s has ended several times, and each end has started it again.
        Assert.True(again.IsRunning);
    }

    [Fact]
    public void Completing_a_sequence_takes_every_part_to_its_end()
    {
        var sequence = Tween
            .Sequence()
            .Then(Tween.MoveX(box, 10, 2).BySpeed())
            .Wait(3)
            .Then(Tween.MoveX(box, 7, 1))
            .Call(() => Diary.Write("called"));
        // Called before any frame: the parts are still carried out in order, X to 10 and then 7,
        // the wait is skipped and the callback runs.
        sequence.Complete();
        Assert.Equal(7, X);
        Assert.Equal("called", Diary.Read());
        Assert.False(sequence.IsRunning);
    }

    [Fact]
    public void Ends_without_a_word_when_its_target_is_gone_and_runs_on_when_it_is_only_inactive()
    {
        var other = World.New("Other");
        Note(Tween.MoveX(box, 5, 0.2f));
        // A delayed call has no object of its own, so Link ties it to one and it ends with that
        // object.
        Note(Tween.Call(0.2f, () => Diary.Write("call")).Link(other));
        box.SetActive(false);
        World.Destroy(other);
        game.Run(0.1f);
        Diary.Read();
        World.Destroy(box);
        game.Run(1);
        Assert.Equal("", Diary.Read());
        // Above 0, so it moved while inactive; below 5, so it stopped when the box was destroyed.
        Assert.InRange(X, 1, 4.9f);
    }

    [Fact]
    public void The_newest_of_several_on_one_value_has_the_last_word()
    {
        Tween.MoveX(box, 5, 1);
        Tween.MoveX(box, -5, 0.5f);
        game.Run(0.4f);
        // Both tweens are running and the newer one pulls X below zero. Once it has ended, the
        // older one, which kept its time, takes X to 5.
        Assert.InRange(X, -5, -1);
        game.Run(1);
        Assert.Equal(5, X);
        Tween.MoveX(box, 0, 1);
        Tween.MoveY(box, 7, 1);
        Tweens.CompleteAll(box);
        Assert.Equal(new Vector3(0, 7, 0), box.Position);
    }

    [Fact]
    public void Real_time_goes_on_while_held_but_a_hitch_is_cut_short()
    {
        Tween.MoveX(box, 1, 1).RealTime().Ease(Ease.Linear);
        Tween.MoveY(box, 1, 1);
        // The clock is held until the block ends. The tween in real time gets halfway, the one on
        // the world's clock does not move.
        using (World.Clock.Hold("popup"))
            game.Run(0.5f);
        Assert.Equal(0.5f, X, 3);
        Assert.Equal(0, box.Position.Y);
    }

    [Fact]
    public void Turns_the_short_way_unless_relative()
    {
        box.Euler = new Vector3(0, 350, 0);
        Tween.Turn(box, new Vector3(0, 10, 0), 1).Ease(Ease.Linear);
        game.Run(0.5f);
        // From 350 to 10 the short way is 20 degrees through 0. DeltaAngle is used because 359.9
        // and 0.1 are both close to 0.
        Assert.InRange(Maths.DeltaAngle(0, box.Euler.Y), -0.5f, 0.5f);
        game.Run(0.6f);

        Tween.TurnLocal(box, new Vector3(0, 360, 0), 1).Relative().Ease(Ease.Linear);
        game.Run(0.5f);
        // A relative turn keeps its full 360 degrees: from 10, half of it leads to 190. The short
        // way would be no turn at all.
        Assert.Equal(190, box.Euler.Y, 0.5f);
        game.Run(0.6f);

        Tween.Face(box, new Vector3(5, 3, 0), 0.1f);
        game.Run(0.2f);
        // The point lies 3 higher than the box, but Forward ends level along X, so height is left
        // out.
        Assert.Equal(0, Vector3.Distance(Vector3.UnitX, box.Forward), 3);
    }

    [Fact]
    public void Punches_and_shakes_end_exactly_where_they_began()
    {
        box.LocalScale = new Vector3(1.3f);
        box.LocalPosition = new Vector3(0.1f, 0.2f, 0.3f);
        Tween.PunchScale(box, new Vector3(0.5f), 0.5f);
        Tween.ShakePlace(box, Vector3.One, 0.5f);
        var (largest, smallest, farthest) = (0f, 9f, 0f);
        // 40 frames are about 0.67 s, enough to pass the end at 0.5 s.
        for (int i = 0; i < 40; i++)
        {
            game.Frames(1);
            largest = Math.Max(largest, box.LocalScale.X);
            smallest = Math.Min(smallest, box.LocalScale.X);
            farthest = Math.Max(farthest, Vector3.Distance(box.LocalPosition, new(0.1f, 0.2f, 0.3f)));
        }
        // The punch of 0.5 on a scale of 1.3 may reach 1.8 at most.
        Assert.InRange(largest, 1.7f, 1.8f);
        Assert.InRange(smallest, 0.8f, 1.1f);
        Assert.InRange(farthest, 0.5f, 1.5f);
        // Compared without tolerance: a small rest left by each punch or shake would add up over
        // many of them.
        Assert.Equal(new Vector3(1.3f), box.LocalScale);
        Assert.Equal(new Vector3(0.1f, 0.2f, 0.3f), box.LocalPosition);
    }

    [Fact]
    public void Hops_as_high_as_asked_and_lands_on_the_spot()
    {
        Tween.Jump(box, new Vector3(4, 0, 0), 2, 2, 1).Ease(Ease.Linear);
        game.Run(0.25f);
        // Two hops in one second take 0.5 s each, so the top is at 0.25 s and the ground at 0.5 s.
        Assert.Equal(2, box.Position.Y, 2);
        game.Run(0.25f);
        Assert.Equal(0, box.Position.Y, 2);
        game.Run(0.6f);
        Assert.Equal(new Vector3(4, 0, 0), box.Position);
    }

    [Fact]
    public void Speed_decides_how_long_it_takes()
    {
        // With BySpeed the last number is units per second: 10 units at 20 take 0.5 s.
        var tween = Tween.MoveX(box, 10, 20).BySpeed().Ease(Ease.Linear);
        game.Run(0.25f);
        Assert.Equal(5, X, 2);
        game.Run(0.27f);
        Assert.False(tween.IsRunning);
    }

    [Fact]
    public void A_sequence_plays_in_turn_and_loops_as_one()
    {
        // One round lasts 1.5 s: 0.5 s of moving with Y alongside, 0.5 s of waiting, the call at 1
        // s, and 0.5 s back.
        Tween
            .Sequence()
            .Then(Tween.MoveX(box, 10, 20).BySpeed().Ease(Ease.Linear))
            .With(Tween.MoveY(box, 1, 0.25f))
            .Wait(0.5f)
            .Call(() => Diary.Write("middle"))
            .Then(Tween.MoveX(box, 0, 0.5f).Ease(Ease.Linear))
            .Loops(2)
            .OnComplete(() => Diary.Write("over"));
        game.Run(0.5f);
        Assert.Equal(new Vector3(10, 1, 0), box.Position);
        game.Run(0.45f);
        Assert.Equal("", Diary.Read());
        game.Run(0.3f);
        Assert.Equal("middle", Diary.Read());
        // At 1.25 s the way back is half done.
        Assert.Equal(5, X, 0.5f);
        game.Run(0.5f);
        // At 1.75 s the second round is 0.25 s old and X is at 5 again, this time on its way up.
        Assert.Equal(5, X, 0.5f);
        game.Run(1.3f);
        Assert.Equal("middle over", Diary.Read());
        Assert.Equal(new Vector3(0, 1, 0), box.Position);
    }

    [Fact]
    public void A_sequence_also_plays_backwards()
    {
        Tween
            .Sequence()
            .Then(Tween.MoveX(box, 1, 1).Ease(Ease.Linear))
            .Then(Tween.MoveX(box, 3, 1).Ease(Ease.Linear))
            .Loops(2, Loop.Yoyo);
        game.Run(1.5f);
        // The way there takes 2 s, and the way back plays the parts in reverse. X is 2 at 1.5 s
        // and again at 2.5 s, 0.5 at 3.5 s, and 0 from 4 s on.
        Assert.Equal(2, X, 2);
        game.Run(1);
        Assert.Equal(2, X, 2);
        game.Run(1);
        Assert.Equal(0.5f, X, 2);
        game.Run(1);
        Assert.Equal(0, X);
    }

    [Fact]
    public void Players_on_one_object_take_turns()
    {
        var first = box.Add<TweenPlayer>();
        var second = box.Add<TweenPlayer>();
        (first.AutoPlay, first.Kind, first.To, first.Duration) = (false, TweenKind.Move, Vector3.UnitX, 0.1f);
        (second.AutoPlay, second.Kind, second.To, second.Duration) = (
            false,
            TweenKind.Move,
            Vector3.UnitY,
            0.1f
        );
        foreach (var expected in new[] { Vector3.UnitX, Vector3.UnitY, Vector3.UnitX })
        {
            box.Position = Vector3.Zero;
            // Called on the first player each time, yet it goes round all players of the object:
            // first, second, first.
            first.PlayNext();
            game.Run(0.2f);
            Assert.Equal(expected, box.Position);
        }
        first.To = Vector3.UnitZ;
        // The new target takes effect because Recreate builds the tween again from the fields and
        // plays it.
        first.Recreate();
        game.Run(0.2f);
        Assert.Equal(Vector3.UnitZ, box.Position);
    }

    [Fact]
    public void Eases_have_their_numbers_from_saved_data_and_both_ends_fixed()
    {
        // Saved data holds the number, so a new ease put in between would change what existing
        // data means.
        Assert.Equal(31, (int)Ease.InOutBounce);
        foreach (var ease in Enum.GetValues<Ease>())
        {
            Assert.Equal((0, 1), (ease.At(0), ease.At(1)));
            // No jump at either end, nor where in turns into out.
            Assert.InRange(ease.At(0.0001f), -0.02f, 0.02f);
            Assert.InRange(ease.At(0.9999f), 0.98f, 1.02f);
            Assert.Equal(ease.At(0.4999f), ease.At(0.5001f), 0.03f);
        }
        // Without a chosen ease, half the time already brings three quarters of the way.
        Assert.Equal(0.75f, Ease.Unset.At(0.5f));
        // This ease shoots past its target before it settles, so a value above 1 is right.
        Assert.InRange(Ease.OutBack.At(0.7f), 1.05f, 1.11f);
    }
}
