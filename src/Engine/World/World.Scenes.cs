using System.Diagnostics;

namespace Duskline.Engine;

public sealed partial class World
{
    static readonly TimeSpan longestLastWork = TimeSpan.FromSeconds(3);

    readonly List<Task> lastWork = [];
    string? wantedScene;
    bool restartWanted;
    bool isClosingScene;
    string sceneName = "";

    /// <summary>
    /// Finds a scene by name: a sleeping object whose children are the scene's root objects. Filled by
    /// content.
    /// </summary>
    public static Func<string, SceneObject?> SceneSource { get; set; } =
        name => Current.System<AssetSystem>().FindScene(name);

    /// <summary>The scene loaded last.</summary>
    public static string SceneName => Current.sceneName;

    /// <summary>All that does not survive loads is going: who is missing now has gone already.</summary>
    public static bool IsClosingScene => Current.isClosingScene;

    /// <summary>Starts the game with its first scene, load hooks around it.</summary>
    public static void Begin(string scene)
    {
        Hooks.Run(When.CodeLoaded);
        Hooks.Run(When.BeforeFirstScene);
        Current.BuildScene(scene);
        Hooks.Run(When.AfterFirstScene);
    }

    /// <summary>
    /// After this frame everything goes except what survives loads, and the scene takes its place.
    /// </summary>
    public static void LoadScene(string name) => Current.wantedScene = name;

    /// <summary>
    /// After this frame the game starts anew as from the desktop: no object, queued work or static state
    /// stays.
    /// </summary>
    public static void Restart(string scene)
    {
        Current.wantedScene = scene;
        Current.restartWanted = true;
    }

    void ChangeScene()
    {
        if (wantedScene is not { } scene)
            return;
        wantedScene = null;
        if (restartWanted)
        {
            StartAnew(scene);
            return;
        }
        DestroyRoots(survivorsToo: false);
        BuildScene(scene);
    }

    void BuildScene(string name)
    {
        sceneName = name;
        if (SceneSource(name) is { } scene)
            EnterAll(scene);
        else
            Log.Error($"No scene '{name}'");
    }

    void DestroyRoots(bool survivorsToo)
    {
        // Last callbacks may make objects again, as when they ask for a manager that has gone. Those go too,
        // or the next scene's own manager would take itself for the second.
        const int mostRounds = 10;
        isClosingScene = true;
        for (int round = 0; round < mostRounds; round++)
        {
            for (int i = 0; i < roots.Count; i++)
                if (survivorsToo || !roots[i].survives)
                    Destroy(roots[i]);
            if (destroyed.Count == 0)
                break;
            RemoveDestroyed();
        }
        isClosingScene = false;
    }

    /// <summary>A new world takes over the devices; everything else begins empty.</summary>
    void StartAnew(string scene)
    {
        EndGame();
        main.Close();
        Hooks.ResetStatics();
        var next = new World(clock.Anew(), random.Range(0, int.MaxValue));
        foreach (var system in systems.Values)
            if (system.OutlivesRestart)
                next.Install(system);
        Begin(scene);
    }

    /// <summary>
    /// The end of the game waits for this work, but not for long: a copy of the progress that leaves as the window
    /// closes must arrive.
    /// </summary>
    public static void FinishBeforeEnd(Task work)
    {
        Current.lastWork.RemoveAll(other => other.IsCompleted);
        Current.lastWork.Add(work);
    }

    /// <summary>Ends the game: focus lost, quit, disabled, destroyed; then stores write.</summary>
    public void Close()
    {
        App.SetFocus(false);
        Tell(Callbacks.OnQuit);
        // While everybody is still there: such work asks more than one of them.
        FinishLastWork();
        EndGame();
    }

    void FinishLastWork()
    {
        var patience = Stopwatch.StartNew();
        while (lastWork.Exists(work => !work.IsCompleted) && patience.Elapsed < longestLastWork)
        {
            main.Pump();
            Run(Phase.Completions);
            Thread.Sleep(1);
        }
        lastWork.Clear();
    }

    void EndGame()
    {
        DestroyRoots(survivorsToo: true);
        Run(Phase.Closing);
        Prefs.Save();
    }

    /// <summary>A callback of every active component that has it.</summary>
    internal void Tell(Callbacks callback)
    {
        var all = BorrowList();
        FindAll(all);
        SortByOrder(all);
        foreach (var component in all)
            if (component.Alive() && component.awake)
                Call(component, callback);
        ReturnList(all);
    }
}
