/*
 * Checks the order of work inside a frame and how clocks, physics steps, delays and posted work
 * follow time. Most tests drive the TestHost's world by frames or by seconds and compare what was
 * written to the Diary or a local list. The physics test builds a World of its own on HandTime, so
 * that it can set the length of each frame exactly.
 */
namespace Duskline.Engine.Tests;

public sealed class FrameTests : IDisposable
{
    readonly TestHost game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_frame_runs_its_phases_in_the_promised_order()
    {
        var world = World.Current;
        // Closing is left out because it belongs to closing the world, not to a frame. The other
        // phases write their own names, so the expected text shows where callbacks and waits fall
        // between them.
        foreach (var phase in Enum.GetValues<Phase>())
            if (phase != Phase.Closing)
                world.On(phase, () => Diary.Write(phase.ToString()));
        var noting = World.New("A").Add<Noting>();
        noting.Later("call", 0, () => Diary.Write("timed"), every: 0.001f);
        // Run takes the routine to its first yield at once, and Steps writes nothing before that,
        // so each entry marks the moment its wait ended.
        noting.Run(Steps(Wait.Physics, "afterStep"));
        noting.Run(Steps(Wait.Frame, "routine"));
        noting.Run(Steps(Wait.EndOfFrame, "endOfFrame"));
        World.Main.Post(() => Diary.Write("posted"));
        // Drops A.awake and A.enable, which came inside Add.
        Diary.Read();

        game.Frames(1);
        Assert.Equal(
            "posted Completions A.start Input PhysicsStep afterStep A.update timed routine Tweens PathFollowers "
                + "Animation A.late InverseKinematics Cameras Sound Layout Draw endOfFrame",
            Diary.Read()
        );
    }

    static IEnumerator<Wait> Steps(Wait wait, string entry)
    {
        while (true)
        {
            yield return wait;
            Diary.Write(entry);
        }
    }

    [Fact]
    public void What_input_makes_starts_before_its_first_update()
    {
        // The object is made in the middle of the frame, after the place where A.start stood in
        // the test above, and must still start before it updates.
        World.Current.On(Phase.Input, () => World.New("Shot").Add<Noting>());
        game.Frames(1);
        Assert.Equal("Shot.awake Shot.enable Shot.start Shot.update Shot.late", Diary.Read());
    }

    /// <summary>
    /// Each case covers one second. Short frames often make no step, as 144 frames share 60 steps;
    /// at 25 frames a second each makes two or three. In the last case two frames make four steps
    /// each, hence 8.
    /// </summary>
    [Theory]
    [InlineData(1 / 60.0, 60)]
    [InlineData(1 / 144.0, 60)]
    [InlineData(1 / 25.0, 60)]
    // After a long hitch game time goes on by 0.1 s only, and of that four steps are made.
    [InlineData(0.5, 8)]
    public void Physics_steps_follow_game_time(double frame, int steps)
    {
        var source = new HandTime();
        var world = new World(new Clock(source));
        int count = 0;
        world.On(Phase.PhysicsStep, () => count++);
        for (int i = 0; i < Math.Round(1 / frame); i++)
        {
            // Time has to move before Frame, which measures what has passed since the frame
            // before.
            source.Seconds += frame;
            world.Frame();
        }
        // One step fewer also passes, in case the last is not quite due when the second ends.
        Assert.InRange(count, steps - 1, steps);
    }

    /// <summary>
    /// A clock that moves only when Seconds is set. Its timestamps count billionths of a second, so
    /// 1/60 s becomes 16,666,667.
    /// </summary>
    sealed class HandTime : TimeProvider
    {
        public double Seconds;

        public override long TimestampFrequency => 1_000_000_000;

        public override long GetTimestamp() => (long)Math.Round(Seconds * TimestampFrequency);
    }

    [Fact]
    public void Holds_stop_game_time_until_the_last_one_ends()
    {
        var settings = World.Clock.Hold("settings");
        var advert = World.Clock.Hold("advert");
        game.Run(1);
        settings.Dispose();
        // Ending the same hold twice must not use up the advert's hold. Game time therefore stays
        // at 0 through both runs while unscaled time reaches 2.
        settings.Dispose();
        game.Run(1);
        Assert.Equal(0, World.Clock.Now);
        Assert.Equal(2, World.Clock.UnscaledNow, 3);
        advert.Dispose();
        game.Run(1);
        Assert.Equal(1, World.Clock.Now, 3);
    }

    [Fact]
    public async Task Delays_and_time_outs_fire_on_the_main_thread_in_order()
    {
        var order = new List<string>();
        int main = Environment.CurrentManagedThreadId;
        async Task Note(string name, double seconds)
        {
            // The delay is measured by the game's clock, so it ends only as frames are run, and
            // the code after it must go on in the thread that runs them.
            await Task.Delay(TimeSpan.FromSeconds(seconds), World.Clock);
            order.Add(Environment.CurrentManagedThreadId == main ? name : "wrong thread");
        }

        var late = Note("late", 1);
        var early = Note("early", 0.5);
        // Due at the same time as the one before, so the order in which they began decides.
        var alsoEarly = Note("also early", 0.5);
        using var limit = new CancellationTokenSource(TimeSpan.FromSeconds(2), World.Clock);
        limit.Token.Register(() => order.Add("limit"));
        game.Run(0.4f);
        Assert.Empty(order);
        game.Run(2);
        Assert.Equal(["early", "also early", "late", "limit"], order);
        await Task.WhenAll(late, early, alsoEarly);
    }

    [Fact]
    public void Posted_work_that_posts_again_costs_a_frame_a_turn()
    {
        int turns = 0;
        void Turn()
        {
            turns++;
            // Work posted during a turn waits for the next frame. If it ran in the same one, the
            // first frame would never end.
            World.Main.Post(Turn);
        }
        World.Main.Post(Turn);
        game.Frames(3);
        Assert.Equal(3, turns);

        bool done = false;
        // Send blocks its thread until the main thread has run the action. The loop below must
        // therefore keep making frames while it waits; a plain Join would leave both threads
        // waiting for each other.
        var other = new Thread(() => World.Main.Send(() => done = true));
        other.Start();
        while (!other.Join(millisecondsTimeout: 1))
            game.Frames(1);
        Assert.True(done);
    }
}
