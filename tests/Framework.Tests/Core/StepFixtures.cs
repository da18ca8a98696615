using Duskline.Framework;

namespace Duskline.Framework.Tests;

/// <summary>A start-up step that does as the test says. By default it succeeds at once.</summary>
public abstract class TestStep : KVR_MonoInitializableBase
{
    public static readonly List<string> Started = [];

    [State]
    public Func<CancellationToken, Task>? Work;

    protected override Task InitializeStart(CancellationToken token)
    {
        Started.Add(GetType().Name);
        if (Work is not null)
            return Work(token);
        InitializeSuccess();
        return Task.CompletedTask;
    }

    /// <summary>Never reports anything.</summary>
    public static Task Hang(CancellationToken token) => new TaskCompletionSource().Task;

    [OnReset]
    static void Forget() => Started.Clear();
}

public sealed class StepA : TestStep;

public sealed class StepB : TestStep;

public sealed class StepC : TestStep;

/// <summary>Short ways to write profiles and to wait for what is under way.</summary>
static class StepProfiles
{
    public static T Step<T>(Func<CancellationToken, Task>? work = null)
        where T : TestStep, new()
    {
        var step = World.New(typeof(T).Name).Add<T>();
        step.Work = work;
        return step;
    }

    public static KVR_StepEntry Entry<T>(bool critical = false, int timeout = 0, params string[] after)
        where T : TestStep =>
        new()
        {
            Id = typeof(T).Name,
            ScriptTypeName = typeof(T).FullName,
            IsCritical = critical,
            TimeoutSeconds = timeout,
            DependsOn = [.. after],
        };

    /// <summary>Plays until the task has ended, well or not.</summary>
    public static Task Play(this TestHost game, Task task, float seconds = 30)
    {
        game.Until(() => task.IsCompleted, seconds);
        return task;
    }
}
