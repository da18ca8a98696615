namespace Duskline.Framework;

/// <summary>A start-up step that needs no scene object. It ends when its task ends.</summary>
public abstract class KVR_InitializableBase : KVR_IInitializable
{
    public virtual string Id => GetType().Name;
    public virtual IReadOnlyList<string> DependsOn => [];
    public virtual bool IsCritical => false;
    public abstract Task InitializeAsync(CancellationToken token);

    protected static Task CompletedTask => Task.CompletedTask;

    /// <summary>Runs on a worker thread, despite the name.</summary>
    protected static Task RunSync(Action action) => Task.Run(action);

    /// <summary>Runs on a worker thread, despite the name.</summary>
    protected static Task<T> RunSync<T>(Func<T> function) => Task.Run(function);
}
