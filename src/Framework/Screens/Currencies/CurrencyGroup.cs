using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>Counters that come and go together.</summary>
public sealed class CurrencyGroup
{
    public string groupName = "";

    /// <summary>In the order of their counters.</summary>
    public List<KVR_Item> currencyItems = [];

    /// <summary>Entering one of these shows the group, or hides it.</summary>
    public List<GameState> autoOpenInGameStates = [];
    public List<GameState> autoCloseInGameStates = [];
}

/// <summary>What a group is made of.</summary>
public sealed class CurrencyGroupInfo
{
    /// <summary>None: where all windows hang.</summary>
    public SceneObject? parent;

    /// <summary>A panel of its own kind.</summary>
    public AssetRef<Template> groopRootUi;
    public List<CurrencyInfo> currencyInfos = [];
}

/// <summary>A group on the screen.</summary>
public sealed class SpawnedCurrencyGroupInfo
{
    public KVR_UIElement? root;
    public CurrencyGroupInfo groupInfo = new();

    /// <summary>By the item's unique name.</summary>
    public Dictionary<string, KVR_UIElement> spawnedCurrencyItemUIs = [];
    public bool isShown;
}
