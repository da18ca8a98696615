namespace Duskline.Engine;

/// <summary>
/// Everything authored, by its path below <c>content/</c> without ending. There is one object per asset in a
/// game, whatever the road to it: what play changes in it, everybody sees.
/// </summary>
public static class Assets
{
    static AssetSystem System => World.Current.System<AssetSystem>();

    /// <summary>At once; null if there is none of this type.</summary>
    public static T? Load<T>(string path)
        where T : Asset => System.Find<T>(path);

    /// <summary>
    /// All of a type and its subclasses below a folder, sorted by path; "" means everywhere.
    /// </summary>
    public static List<T> All<T>(string folder = "")
        where T : Asset => System.All<T>(folder);

    /// <summary>An asset that no file holds.</summary>
    public static T New<T>(string name = "")
        where T : Asset, new() => new() { Key = name };

    public static AssetTask<T> LoadAsync<T>(string key)
        where T : Asset => System.Request(key, () => System.GetReady<T>(key));

    public static AssetTask<T> LoadAsync<T>(AssetRef<T> reference)
        where T : Asset => LoadAsync<T>(reference.Key);

    /// <summary>
    /// A copy of a template in the scene. Its components have woken when the answer comes. Without a pose it
    /// keeps the template's own below the parent.
    /// </summary>
    public static AssetTask<SceneObject> InstantiateAsync(
        string key,
        SceneObject? parent = null,
        (Vector3 Position, Quaternion Rotation)? pose = null
    ) => System.Request(key, () => System.Instantiate(key, parent, pose));

    public static AssetTask<SceneObject> InstantiateAsync(
        AssetRef<Template> reference,
        SceneObject? parent = null,
        (Vector3 Position, Quaternion Rotation)? pose = null
    ) => InstantiateAsync(reference.Key, parent, pose);

    /// <summary>Destroys an instance. Twice, or after a plain destroy, is harmless.</summary>
    public static void ReleaseInstance(SceneObject? made)
    {
        if (made.Alive())
            World.Destroy(made);
    }

    /// <summary>
    /// Begins to read all files on other threads. Worth calling before the window opens: both then go on
    /// together.
    /// </summary>
    public static void ReadAhead()
    {
        if (ContentFolder.Path is { } folder)
            Task.Run(() => FileAssets.LoadAll(ContentText.Of(folder).Files));
    }

    /// <summary>
    /// Loads everything there is and gives back every mistake, with its place in the files.
    /// </summary>
    public static IReadOnlyList<Mistake> Check() => System.Check();

    /// <summary>
    /// For development: throws <see cref="ContentException"/> with every mistake, a line each.
    /// </summary>
    public static void StopOnMistakes()
    {
        if (Check() is { Count: > 0 } mistakes)
            throw new ContentException(string.Join('\n', mistakes));
    }
}
