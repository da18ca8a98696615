namespace quillmoor.support.runtime;

/// <summary>
/// Keeps a copy of all progress in an object store, beside texts that the scene may add. Its scene wires who asks for
/// it, and who hears how it went.
/// </summary>
public sealed class ObjectStoreDataManager : Component
{
    const string Category = "Cloud";
    const string MainObject = "PlayerPrefData";
    const string DataObject = "SaveFile_";

    /// <summary>The first folder in the bucket; the player's own lies below.</summary>
    public string ProjectName = "My project Name";

    /// <summary>Shown while a copy is on its way.</summary>
    public SceneObject? loadingIndicator;

    /// <summary>Tells the player of success.</summary>
    [Authored]
    KVR_AccountManager? _accountManager;

    public SceneEvent OnSaveStartEvent = new();
    public SceneEvent OnSaveSuccessEvent = new();
    public SceneEvent OnLoadStartEvent = new();

    /// <summary>With the added texts, and the copy itself.</summary>
    public SceneEvent<(List<string> Data, string Main)> OnLoadSuccessEvent = new();
    public SceneEvent OnSaveFailedEvent = new();
    public SceneEvent<string> OnLoadFailedEvent = new();

    bool isWorking;

    static void Say(string line) => DebugKVR.Log(line, Category);

    static void Fail(string line) => DebugKVR.LogError(line, Category);

    public async void SavePlayerPrefsToCloud(string userId, List<string>? dataList)
    {
        if (await Work(OnSaveStartEvent, () => Save(userId, dataList)) is not null)
            OnSaveFailedEvent.Raise();
    }

    /// <summary>Afterwards nothing is stored until the game has started again.</summary>
    public async void LoadPlayerPrefsFromCloud(string userId)
    {
        if (await Work(OnLoadStartEvent, () => Load(userId)) is { } problem)
            OnLoadFailedEvent.Raise(problem);
    }

    /// <summary>One at a time: a save during a load would mix both. Null, or what went wrong.</summary>
    async Task<string?> Work(SceneEvent start, Func<Task> work)
    {
        if (isWorking)
        {
            const string Busy = "Another copy is on its way";
            DebugKVR.LogWarning(Busy, Category);
            return Busy;
        }
        isWorking = true;
        start.Raise();
        ShowLoading(true);
        try
        {
            await work();
            return null;
        }
        catch (Exception e)
        {
            var problem = $"An error occurred: {e.Message}";
            Fail(problem);
            return problem;
        }
        finally
        {
            isWorking = false;
            ShowLoading(false);
        }
    }

    void ShowLoading(bool on)
    {
        if (loadingIndicator.Alive())
            loadingIndicator.SetActive(on);
    }

    /// <summary>Nobody reaches another player's folder.</summary>
    static async Task<ObjectStore> Open(string userId)
    {
        if (
            KVR_LoginManager.Present is not { } login
            || !await login.EnsureValidTokenAsync()
            || userId == ""
            || userId != login.CurrentUserId
        )
            throw new InvalidOperationException("This user is not signed in.");
        return new(login.GetAccessToken());
    }

    string FolderOf(string userId) => $"{ProjectName}/{userId}/";

    async Task Save(string userId, List<string>? dataList)
    {
        var values = PlayerPrefsKVR.ExportValues();
        // An empty copy would replace the good one.
        if (values.Count == 0)
            throw new InvalidOperationException("There is no progress to save.");
        var copy = Json.Write(
            new SerializableDictionary { Keys = [.. values.Keys], Values = [.. values.Values] }
        );
        var store = await Open(userId);
        await store.Write($"{FolderOf(userId)}{MainObject}.json", copy);
        for (int i = 0; i < dataList?.Count; i++)
        {
            var name = $"{FolderOf(userId)}{DataObject}{i + 1}.json";
            await store.Write(name, dataList[i]);
            Say($"File '{name}' uploaded successfully.");
        }
        OnSaveSuccessEvent.Raise();
        Tell("Save Success!");
    }

    async Task Load(string userId)
    {
        var store = await Open(userId);
        var folder = FolderOf(userId);
        var names = await store.List(folder);
        if (names.Count == 0)
        {
            var missing = $"User ID '{userId}' does not exist in the cloud.";
            OnLoadFailedEvent.Raise(missing);
            throw new InvalidOperationException(missing);
        }
        var (main, data) = ("", new List<string>());
        foreach (var name in names)
        {
            bool isMain = name.StartsWith(folder + MainObject, StringComparison.Ordinal);
            if (!isMain && !name.StartsWith(folder + DataObject, StringComparison.Ordinal))
                continue;
            var text = await store.Read(name);
            Say($"File '{name}' downloaded successfully.");
            if (isMain)
                main = text;
            else
                data.Add(text);
        }
        if (main == "")
            DebugKVR.LogWarning("JsonData is empty or null.", Category);
        else
            Import(main);
        OnLoadSuccessEvent.Raise((data, main));
        Tell("Load Success!");
    }

    static void Import(string copy)
    {
        var entries = Json.Read<PlayerPrefsJson>(copy).ToEntries()
            ?? throw new FormatException("JSON parsing failed or keys/values count mismatch.");
        if (!PlayerPrefsKVR.Restore(() => PlayerPrefsKVR.ImportValues(entries, replaceAll: false)))
            throw new FormatException("The copy cannot be read on this install; nothing was changed.");
        Say("All entries are loaded from the cloud.");
    }

    void Tell(string words)
    {
        if (_accountManager.Alive())
            _accountManager.SendTextPopup(words, _accountManager.Object);
    }

    /// <summary>For developers: something to find again.</summary>
    public void SaveDataTesting()
    {
        PlayerPrefsKVR.SetInt("test", 1);
        PlayerPrefsKVR.SetString("test2", "test");
        PlayerPrefsKVR.SetFloat("test3", 1);
    }

    public void LoadDataTesting()
    {
        Say($"test: {PlayerPrefsKVR.GetInt("test", 0)}");
        Say($"test2: {PlayerPrefsKVR.GetString("test2", "")}");
        Say(FormattableString.Invariant($"test3: {PlayerPrefsKVR.GetFloat("test3", 0)}"));
    }
}
