using static Duskline.Framework.Tests.StepProfiles;

namespace Duskline.Framework.Tests;

public sealed class StartupTests
{
    static string Outcome(KVR_InitializationManager manager) =>
        string.Join(", ", manager.Results.Select(result => $"{result.Id} {result.Status}"));

    [Fact]
    public void Steps_follow_those_they_depend_on_and_else_the_profile()
    {
        using var game = new TestHost();
        Step<StepA>();
        Step<StepB>();
        Step<StepC>();
        var manager = KVR_InitializationManager.Instance;
        var profile = new InitializationProfile(
            Entry<StepC>(after: "StepA"),
            Entry<StepA>(),
            Entry<StepB>(after: "StepC")
        );

        Assert.True(game.Play(manager.RunAsync(profile)).IsCompletedSuccessfully);

        Assert.Equal(["StepA", "StepC", "StepB"], TestStep.Started);
        Assert.Equal("StepA Succeeded, StepC Succeeded, StepB Succeeded", Outcome(manager));
        Assert.Equal(100, manager.CurrentProgress.Percentage);
    }

    [Fact]
    public void A_late_step_is_left_behind_unless_the_game_cannot_do_without_it()
    {
        using var plain = new InCulture("");
        using var game = new TestHost();
        game.Log.Expect("Step timeout: Step");
        game.Log.Expect("Critical step timed out: StepB");
        game.Log.Expect("Initialization failed");
        Step<StepA>(TestStep.Hang);
        Step<StepB>(TestStep.Hang);
        Step<StepC>();
        var manager = KVR_InitializationManager.Instance;

        var uncritical = new InitializationProfile(Entry<StepA>(timeout: 2), Entry<StepC>());
        var run = manager.RunAsync(uncritical);
        game.Run(1);
        game.Stall(60); // the whole game stood still, and the step with it
        game.Run(0.7f);
        Assert.Equal(["StepA"], TestStep.Started);
        Assert.True(game.Play(run, 0.3f).IsCompletedSuccessfully);
        Assert.Equal("StepA Timeout, StepC Succeeded", Outcome(manager));
        Assert.StartsWith("1/2 (50.0%)", manager.CurrentProgress.ToString());

        TestStep.Started.Clear();
        var critical = new InitializationProfile(
            Entry<StepA>(),
            Entry<StepB>(critical: true, timeout: 1),
            Entry<StepC>()
        )
        {
            MaxParallelism = 2,
        };
        run = game.Play(manager.RunAsync(critical));
        Assert.IsType<TimeoutException>(run.Exception!.InnerException);
        Assert.Equal(["StepA", "StepB"], TestStep.Started);
        Assert.Equal("StepB Timeout, StepB Failed, StepA Cancelled", Outcome(manager));
    }

    [Fact]
    public void A_cancelled_start_begins_no_further_step()
    {
        using var game = new TestHost();
        Step<StepA>();
        Step<StepB>(TestStep.Hang);
        Step<StepC>();
        var manager = KVR_InitializationManager.Instance;
        bool completed = false;
        manager.OnAllCompleted += _ => completed = true;

        var run = manager.RunAsync(new InitializationProfile(Entry<StepA>(), Entry<StepB>(), Entry<StepC>()));
        game.Until(() => TestStep.Started.Contains("StepB"));
        Assert.Throws<InvalidOperationException>(() =>
            manager.RunAsync(new InitializationProfile()).GetAwaiter().GetResult()
        );
        manager.Cancel();

        Assert.True(game.Play(run).IsCanceled);
        Assert.Equal("StepA Succeeded, StepB Cancelled", Outcome(manager));
        Assert.False(completed);
    }

    [Fact]
    public void What_a_step_reports_first_counts()
    {
        using var game = new TestHost();
        using var stop = new CancellationTokenSource();
        var step = Step<StepA>();
        step.Work = async token =>
        {
            step.InitializeSuccess();
            stop.Cancel();
            await Task.Delay(TimeSpan.FromSeconds(1), World.Clock, token);
        };
        Assert.True(game.Play(step.InitializeAsync(stop.Token)).IsCompletedSuccessfully);
        Assert.Throws<InvalidOperationException>(() => step.InitializeFailure(null));

        step.Work = TestStep.Hang;
        var second = step.InitializeAsync(default);
        Assert.True(step.InitializeAsync(default).IsFaulted);
        step.AbortPendingInitialization(default);
        Assert.Throws<InvalidOperationException>(step.InitializeSuccess);

        // The abandoned run is still at work; it must not disturb the next one.
        step.Work = null;
        Assert.True(game.Play(step.InitializeAsync(default)).IsCompletedSuccessfully);
        Assert.False(second.IsCompletedSuccessfully);
    }

    [Fact]
    public void Work_from_other_threads_runs_in_its_order_in_one_frame()
    {
        using var game = new TestHost();
        game.Log.Expect("on purpose");
        var done = new List<int>();
        _ = MainThreadDispatcher.Instance;
        Task.Run(() =>
            {
                for (int i = 0; i < 20; i++)
                {
                    int number = i;
                    MainThreadDispatcher.Enqueue(() => done.Add(number));
                }
                MainThreadDispatcher.Enqueue(() => MainThreadDispatcher.Enqueue(() => done.Add(20)));
            })
            .Wait();
        Assert.Empty(done);
        game.Frames(1);
        Assert.Equal(Enumerable.Range(0, 21), done);

        MainThreadDispatcher.Enqueue(() => throw new InvalidOperationException("on purpose"));
        MainThreadDispatcher.Enqueue(() => done.Clear());
        game.Frames(1);
        Assert.NotEmpty(done);
        game.Frames(1);
        Assert.Empty(done);
    }

    [Fact]
    public void A_profile_names_its_mistakes()
    {
        var wrong = new InitializationProfile(
            Entry<StepA>(after: "StepB"),
            Entry<StepB>(after: "StepC"),
            Entry<StepC>(after: "StepB"),
            Entry<StepA>(after: "Nobody"),
            new KVR_StepEntry()
        );
        Assert.Equal(
            [
                "Duplicate step ID: StepA",
                "Step 'StepA' depends on unknown step 'Nobody'",
                "Step has empty ID",
                "Circular dependency detected involving step 'StepA'",
            ],
            wrong.Validate()
        );
    }

    [Fact]
    public void Of_several_objects_of_one_step_a_single_success_is_enough()
    {
        using var game = new TestHost();
        var manager = KVR_InitializationManager.Instance;
        var profile = new InitializationProfile(Entry<StepA>(critical: true));
        Step<StepA>(_ => throw new InvalidOperationException("first"));
        var second = Step<StepA>();
        Assert.True(game.Play(manager.RunAsync(profile)).IsCompletedSuccessfully);

        game.Log.Expect("All sub-initializers failed for 'StepA'");
        game.Log.Expect("Initialization failed");
        second.Work = _ => throw new InvalidOperationException("second");
        var errors = game.Play(manager.RunAsync(profile)).Exception!.Flatten().InnerExceptions;
        Assert.Equal(["first", "second"], errors.Select(error => error.Message));
    }

    [Fact]
    public void The_whole_game_boots_from_content()
    {
        using var game = new TestHost();
        var heard = new List<string>();
        World.New("Words").Add<KVR_LocalizationManager>();
        World.New("Remote").Add<KVR_RemoteManager>();
        var hub = World.New("Hub").Add<KVR_GameSettings>();
        hub.OnStatusChanged += heard.Add;
        hub.OnGlobalPackagesInitialized += () => heard.Add("ready");
        KVR_Bootstrapper.OnAllPackagesInitializedSuccessfully += () =>
            throw new InvalidOperationException("listener");
        KVR_Bootstrapper.OnInitializationFailedEvent += error => heard.Add(error.Message);
        game.Log.Expect("Initialization failed: listener");
        game.Log.Expect("Exception: System.InvalidOperationException: listener");
        World.New("Boot").Add<KVR_Bootstrapper>();

        game.Until(() => heard.Contains("listener"), 20);

        Assert.Equal(["Start", "FirstSession", "ready", "listener"], heard);
        Assert.True(hub.IsAllPackagesInitialized);
        Assert.Equal(
            "LocalizationManager Succeeded, RemoteManager Succeeded, GameSettings Succeeded",
            Outcome(KVR_InitializationManager.Instance)
        );
    }
}
