namespace Duskline.Engine;

/// <summary>The assets of one game, and the requests that wait for the next frame.</summary>
sealed class AssetSystem : IWorldSystem
{
    readonly Queue<Action> waiting = new();
    World world = null!;
    Content? content;

    public void Attach(World world)
    {
        this.world = world;
        world.On(Phase.Completions, Answer);
    }

    Content Content => content ??= Read();

    Content Read()
    {
        var read = new Content(world, [.. Types.Assemblies]);
        if (ContentFolder.Path is { } folder)
            read.Load(folder);
        foreach (var error in read.Errors)
            Log.Error(error);
        return read;
    }

    internal T? Find<T>(string key)
        where T : Asset
    {
        try
        {
            return Content.Get<T>(key);
        }
        catch (ContentException)
        {
            return null;
        }
    }

    internal T Get<T>(string key)
        where T : Asset => Content.Get<T>(key);

    internal List<T> All<T>(string folder)
        where T : Asset => [.. Content.All<T>(folder)];

    internal SceneObject Instantiate(string key, SceneObject? parent, (Vector3, Quaternion)? pose)
    {
        var made = Get<Template>(key).Instantiate(parent);
        if (pose is { } at)
        {
            (made.Position, made.Rotation) = at;
        }
        return made;
    }

    internal static void Destroy(SceneObject made) => World.Destroy(made);

    internal AssetTask<T> Request<T>(Func<T> make)
        where T : class
    {
        var request = new AssetTask<T>(this);
        waiting.Enqueue(() => request.Answer(make));
        return request;
    }

    internal void NextFrame(Action call) => waiting.Enqueue(call);

    /// <summary>Only what was asked before this frame: an answer that asks again waits for the next one.</summary>
    void Answer()
    {
        for (int left = waiting.Count; left > 0; left--)
            waiting.Dequeue()();
    }
}
