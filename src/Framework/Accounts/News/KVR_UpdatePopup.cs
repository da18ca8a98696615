using System.Globalization;

namespace quillmoor.support.runtime;

/// <summary>A list of news; the newest stands last.</summary>
public sealed class KVR_UpdatePopup
{
    public List<KVR_UpdatePopupValues>? Values =
    [
        new()
        {
            Title = "First Release",
            Dates = World.Clock.GetLocalNow().ToString("dd/MM/yyyy", CultureInfo.InvariantCulture),
        },
    ];

    public KVR_UpdatePopupValues? Newest => Values is { Count: > 0 } ? Values[^1] : null;
}

/// <summary>One piece of news, with its gift.</summary>
public sealed class KVR_UpdatePopupValues
{
    const string ReadKey = "KVR_VersionIsRead";
    const string RewardKey = "KVR_VersionReward";

    /// <summary>Of the game that brought it.</summary>
    public string Version = "0.0.1";

    /// <summary>Also tells it from others: what was read and claimed is stored by it.</summary>
    public string Title = "Enter Title";
    public bool IsVideo;

    [AssetKey(typeof(VideoClip))]
    public string? VideoName;
    public bool ShowDescription = true;
    public bool IsRewardTaken;
    public bool IsRead;
    public string Description = "New Update Available";

    /// <summary>Day, month and year: 05/03/2025.</summary>
    public string? Dates;
    public Sprite? UpdateImage;
    public List<KVR_UpdatePopupRewards>? Rewards;

    public bool HasRewards => Rewards is { Count: > 0 };

    // The flags above live in memory only; these outlast the game.

    public bool WasRead
    {
        get => PlayerPrefsKVR.HasKey(ReadKey + Title);
        set => Mark(ReadKey, value);
    }
    public bool WasClaimed
    {
        get => PlayerPrefsKVR.HasKey(RewardKey + Title);
        set => Mark(RewardKey, value);
    }

    void Mark(string key, bool value)
    {
        if (value)
            PlayerPrefsKVR.SetInt(key + Title, 1);
        else
            PlayerPrefsKVR.DeleteKey(key + Title);
    }
}

/// <summary>Something that comes with a piece of news.</summary>
public sealed class KVR_UpdatePopupRewards
{
    /// <summary>The item's unique name.</summary>
    public string RewardName = "";
    public float RewardValue;

    /// <summary>Whole things only. What a server got wrong gives nothing, and never takes anything.</summary>
    public int Amount => RewardValue >= 1 ? (int)Math.Min(RewardValue, int.MaxValue) : 0;
}
