namespace Duskline.Engine.Tests;

public sealed class SceneTests : IDisposable
{
    static int starts;
    readonly TestHost game = new();
    readonly Func<string, SceneObject?> before = World.SceneSource;

    public SceneTests() => World.SceneSource = Build;

    public void Dispose()
    {
        World.SceneSource = before;
        game.Dispose();
    }

    static SceneObject? Build(string name)
    {
        if (name == "Missing")
            return null;
        var scene = World.Current.Loose(name);
        foreach (string child in new[] { "Late", "Early" })
        {
            var made = new SceneObject(World.Current, child + name) { parent = scene };
            scene.children.Add(made);
            made.Attach(ClassInfo.Of(child == "Early" ? typeof(EarlyNoting) : typeof(Noting)));
        }
        return scene;
    }

    [LoadHook(When.AfterFirstScene)]
    static void After() => Diary.Write("after");

    [LoadHook(When.BeforeFirstScene)]
    static void Before() => Diary.Write("before");

    [OnReset]
    static void CountStart() => starts++;

    [Fact]
    public void Hooks_run_around_the_first_scene_and_loading_keeps_survivors()
    {
        game.Load("A");
        Assert.Equal("before EarlyA.awake EarlyA.enable LateA.awake LateA.enable after", Diary.Read());
        World.New("Music", World.New("Old")).SurviveLoads();
        game.Load("B");
        Assert.Equal(["Music", "LateB", "EarlyB"], World.Current.Roots.Select(root => root.Name));
        Assert.Equal("B", World.SceneName);
        Assert.EndsWith("EarlyB.awake EarlyB.enable LateB.awake LateB.enable", Diary.Read());
    }

    [Fact]
    public void What_last_callbacks_make_does_not_reach_the_next_scene()
    {
        game.Load("A");
        World.Find<EarlyNoting>()!.During = what =>
        {
            if (what == "destroy")
                World.New("Manager made too late");
        };
        game.Load("B");
        Assert.Equal(["LateB", "EarlyB"], World.Current.Roots.Select(root => root.Name));
    }

    [Fact]
    public void Restart_begins_as_from_the_desktop()
    {
        game.Load("A");
        World.New("Manager").SurviveLoads();
        World.Host.Later("old", 0.1f, () => Diary.Write("old timer"));
        Tween.Call(0.1f, () => Diary.Write("old tween"));
        World.Clock.Hold("settings that nobody closes");
        var delay = Task.Delay(TimeSpan.FromSeconds(0.1), World.Clock);
        bool stored = false;
        World.Current.On(Phase.Closing, () => stored = true);
        var device = new Device();
        World.Current.Install(device);
        int startsBefore = starts;
        World.Restart("B");
        World.Main.Post(() => World.Main.Post(() => Diary.Write("old post")));
        game.Frames(1);

        Assert.Equal(startsBefore + 1, starts);
        Assert.Equal(["LateB", "EarlyB"], World.Current.Roots.Select(root => root.Name));
        Assert.StartsWith("before ", Diary.Read());
        Assert.True(stored);
        Assert.Same(device, World.Current.System<Device>());
        game.Run(0.3f);
        Assert.DoesNotContain("old", Diary.Read());
        Assert.False(delay.IsCompleted);
        Assert.Equal(0.3, World.Clock.Now, 2);
        Assert.Equal(18, device.Frames);
    }

    sealed class Device : IWorldSystem
    {
        public int Frames;

        public bool OutlivesRestart => true;

        public void Attach(World world)
        {
            Frames = 0;
            world.On(Phase.Draw, () => Frames++);
        }
    }

    [Fact]
    public void A_missing_scene_is_reported()
    {
        game.Log.Expect("No scene 'Missing'");
        game.Load("Missing");
    }

    [Fact]
    public void The_next_day_starts_with_what_was_stored_and_nothing_else()
    {
        Prefs.SetInt("coins", 5);
        World.New("Manager").SurviveLoads();
        game.Day(1);
        var now = World.Clock.GetUtcNow();
        game.Restart();
        Assert.Equal(5, Prefs.GetInt("coins"));
        Assert.Empty(World.Current.Roots);
        Assert.Equal(now, World.Clock.GetUtcNow());
    }

    [Fact]
    public void An_error_that_nobody_expected_fails_a_test()
    {
        var other = new TestHost();
        Log.Error("broken");
        Assert.Contains("broken", Assert.Throws<InvalidOperationException>(other.Dispose).Message);
        var third = new TestHost();
        third.Log.Expect("never said");
        Assert.Throws<InvalidOperationException>(third.Dispose);
    }
}
