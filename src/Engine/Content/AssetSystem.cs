namespace Duskline.Engine;

/// <summary>The assets of one game, and the requests that wait for the next frame.</summary>
sealed class AssetSystem : IWorldSystem
{
    /// <summary>Of each frame, or loading would be seen as a jerk.</summary>
    static readonly TimeSpan share = TimeSpan.FromMilliseconds(6);

    readonly Queue<Action> waiting = new();
    Library? library;
    int told;

    public void Attach(World world)
    {
        world.On(Phase.Completions, Answer);
        // Templates are built on first use, without a call that passes here.
        world.On(Phase.Completions, TellMistakes);
        world.On(Phase.Closing, TellMistakes);
    }

    public Library Library => library ??= new Library(ContentFolder.Path);

    public T? Find<T>(string key)
        where T : Asset => (T?)Told(Library.Find(key, typeof(T)));

    public T Get<T>(string key)
        where T : Asset => Find<T>(key) ?? throw new ContentException(Library.Explain(key, typeof(T)));

    /// <summary>
    /// A template's objects are built too, so that the first copy of it costs no more than others.
    /// </summary>
    public T GetReady<T>(string key)
        where T : Asset
    {
        var asset = Get<T>(key);
        if (asset is ObjectTree tree)
            Told(tree.Root);
        return asset;
    }

    public List<T> All<T>(string folder)
        where T : Asset => Told(Library.All<T>(folder));

    public SceneObject? FindScene(string name) => Told(Find<Scene>(name)?.Root);

    public SceneObject Instantiate(string key, SceneObject? parent, (Vector3, Quaternion)? pose)
    {
        var template = Told(Get<Template>(key).Root);
        if (pose is not { } at)
            return World.Clone(template, parent);
        // Placed before it wakes: what looks round in Awake must already stand there.
        bool active = template.activeSelf;
        template.activeSelf = false;
        try
        {
            var made = World.Clone(template, parent);
            (made.Position, made.Rotation) = at;
            made.SetActive(active);
            if (made.Get<Rect>() is not null)
                made.Position = at.Item1; // waking has put it where its anchors say
            return made;
        }
        finally
        {
            template.activeSelf = active;
        }
    }

    /// <summary>Loads everything there is and gives back every mistake, in the order of the files.</summary>
    public List<Mistake> Check()
    {
        told = int.MaxValue; // who asks gets them all: the log would say some of them twice
        Library.LoadAll();
        told = Library.Mistakes.Count;
        return [.. Library.Mistakes.All.Order()];
    }

    /// <summary>A slow disk, for tests: seconds until an asset is there, by its key.</summary>
    public Func<string, float>? Slowness { get; set; }

    public AssetTask<T> Request<T>(string key, Func<T> make)
        where T : class
    {
        var request = new AssetTask<T>(this);
        double due = World.Clock.UnscaledNow + (Slowness?.Invoke(key) ?? 0);
        waiting.Enqueue(AnswerInTime);
        return request;

        void AnswerInTime()
        {
            if (World.Clock.UnscaledNow < due)
                waiting.Enqueue(AnswerInTime);
            else
                request.Answer(make);
        }
    }

    public void NextFrame(Action call) => waiting.Enqueue(call);

    /// <summary>
    /// Only what was asked before this frame: an answer that asks again waits for the next one. Much at once
    /// is spread over several frames, at least one answer each.
    /// </summary>
    void Answer()
    {
        long start = World.Clock.GetTimestamp();
        for (int left = waiting.Count; left > 0; left--)
        {
            waiting.Dequeue()();
            if (World.Clock.GetElapsedTime(start) > share)
                break;
        }
    }

    T Told<T>(T result)
    {
        TellMistakes();
        return result;
    }

    /// <summary>Play goes on without the broken piece, and the log says which one.</summary>
    void TellMistakes()
    {
        if (library?.Mistakes.All is { } all)
            while (told < all.Count)
                Log.Error(all[told++].ToString());
    }
}
