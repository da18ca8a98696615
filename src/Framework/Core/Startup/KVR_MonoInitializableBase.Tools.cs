namespace Duskline.Framework;

/// <summary>
/// What package code needs while it starts: the main thread, scene look-up, templates, assets.
/// </summary>
public abstract partial class KVR_MonoInitializableBase
{
    protected static Task CompletedTask => Task.CompletedTask;

    /// <summary>Runs on a worker thread, despite the name.</summary>
    protected static Task RunSync(Action action) => Task.Run(action);

    /// <summary>Runs on a worker thread, despite the name.</summary>
    protected static Task<T> RunSync<T>(Func<T> function) => Task.Run(function);

    /// <summary>
    /// Runs the action in the next frame's update, never inside this call while the game is playing.
    /// </summary>
    protected Task RunOnMainThread(Action action)
    {
        var done = new TaskCompletionSource<bool>();
        if (App.IsPlaying)
            MainThreadDispatcher.Enqueue(Work);
        else
            Work();
        return done.Task;

        void Work()
        {
            try
            {
                action();
                done.TrySetResult(true);
            }
            catch (Exception e)
            {
                done.TrySetException(e);
            }
        }
    }

    [LiveOrNull]
    protected T? GetComponentInScene<T>()
        where T : class => World.Find<T>();

    protected List<T> GetComponentsInScene<T>()
        where T : class
    {
        var found = new List<T>();
        World.FindAll(found);
        return found;
    }

    protected T InstantiateComponentTemplate<T>(T template, SceneObject? parent)
        where T : Component => World.Clone(template.Object, parent).Get<T>()!;

    protected SceneObject InstantiateSceneObjectTemplate(SceneObject template, SceneObject? parent) =>
        World.Clone(template, parent);

    protected static T? LoadResource<T>(string path)
        where T : Asset => Assets.Load<T>(path);

    protected void DestroySceneObject(SceneObject o) => World.Destroy(o);

    protected void DestroyComponent(Component component) => World.Destroy(component);
}
