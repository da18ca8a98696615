using Duskline.Framework;

namespace quillmoor.bridge;

/// <summary>
/// The two level numbers: one counts every level reached, the other goes round the built ones.
/// </summary>
public sealed partial class KVR_GameSettings
{
    const string GlobalKey = "KVR_GlobalLevelIndex";
    const string DefaultKey = "KVR_DefaultLevelIndex";

    int globalIndex = 1;
    int defaultIndex = 1;

    public event Action<int>? OnGetGlobalLevelIndex;
    public SceneEvent<int> GetGlobalLevelIndexEvent = new();
    public event Action<int>? OnChangedGlobalLevelIndex;
    public SceneEvent<int> ChangedGlobalLevelIndexEvent = new();
    public event Action<int>? OnGetLevelIndex;
    public SceneEvent<int> GetLevelIndexEvent = new();
    public event Action<int>? ChangedLevelIndex;
    public SceneEvent<int> ChangedLevelIndexEvent = new();

    /// <summary>Counts every level reached and never goes back.</summary>
    public int GlobalLevelIndex
    {
        get => globalIndex;
        set
        {
            globalIndex = value;
            PlayerPrefsKVR.SetInt(GlobalKey, value);
        }
    }

    /// <summary>Goes from the first to the last built level and round again.</summary>
    public int DefaultLevelIndex
    {
        get => defaultIndex;
        set
        {
            defaultIndex = value;
            PlayerPrefsKVR.SetInt(DefaultKey, value);
        }
    }

    // The names under which other packages read them.
    public int globalLevelIndex => globalIndex;
    public int defaultLevelIndex => defaultIndex;

    void LoadLevelIndices()
    {
        globalIndex = PlayerPrefsKVR.GetInt(GlobalKey, StartGlobalLevelIndex);
        if (!PlayerPrefsKVR.HasKey(GlobalKey))
            GlobalLevelIndex = globalIndex;
        defaultIndex = PlayerPrefsKVR.GetInt(DefaultKey, globalIndex);
        if (!PlayerPrefsKVR.HasKey(DefaultKey))
            DefaultLevelIndex = defaultIndex;
    }

    public void IncreaseGlobalLevelIndex()
    {
        GlobalLevelIndex++;
        ChangedGlobalLevelIndexEvent.Raise(globalIndex);
        OnChangedGlobalLevelIndex.Raise(globalIndex);
    }

    /// <summary>Past the last built level it begins again with the first.</summary>
    public void SetLevelIndex(int index)
    {
        DefaultLevelIndex = index > MaxDefaultLevels ? StartGlobalLevelIndex : index;
        ChangedLevelIndexEvent.Raise(defaultIndex);
        ChangedLevelIndex.Raise(defaultIndex);
    }

    public void IncreaseDefaultLevelIndex() => SetLevelIndex(defaultIndex + 1);

    public void IncreaseLevelIndex()
    {
        IncreaseDefaultLevelIndex();
        IncreaseGlobalLevelIndex();
    }

    /// <summary>Announces the number to the scene; returns nothing.</summary>
    public void GetGlobalLevelIndex()
    {
        GetGlobalLevelIndexEvent.Raise(globalIndex);
        OnGetGlobalLevelIndex.Raise(globalIndex);
    }

    /// <summary>Announces the number to the scene; returns nothing.</summary>
    public void GettLevelIndex()
    {
        GetLevelIndexEvent.Raise(defaultIndex);
        OnGetLevelIndex.Raise(defaultIndex);
    }

    public int GetLevelIndexValue() => defaultIndex;

    /// <summary>How many levels are built. The player's stored place in them stays.</summary>
    public void SetDefaultMaxLevels(int maxLevels) => MaxDefaultLevels = maxLevels;

    public void SetGlobalLevelIndexDebug()
    {
        GlobalLevelIndex = levelToSet;
        DefaultLevelIndex = levelToSet;
        Say($"Global Level Index set to: {globalIndex}");
        OnChangedGlobalLevelIndex.Raise(globalIndex);
    }
}
