namespace Duskline.Framework;

/// <summary>
/// The level-up rules as item screens reach them, through the inventory that holds the item.
/// </summary>
public interface ILevelUpService
{
    LevelUpUIData SetupUpgrade(ItemEntry entry);
    Dictionary<string, int> FindCurrentCurrencyCost(ItemEntry entry);
    Dictionary<string, int> FindOtherItemLevelRequirment(ItemEntry entry);
    (string? Name, int Amount) FindResourceItemRequirment(ItemEntry entry);

    /// <summary>Computes the entry's stats for its level and returns that same map.</summary>
    Dictionary<string, float> GetAndSetCurrentValues(ItemEntry entry);

    /// <summary>What the next upgrade would add to each stat.</summary>
    Dictionary<string, float> GetNextUpgradeValues(ItemEntry entry);
    Dictionary<string, float> GetUpgradeValuesAtALevel(ItemEntry entry, int trueLevel);
    bool GetIsItemUpgradeable(ItemEntry entry);
}

/// <summary>The place of a character sheet among an inventory's services; no package fills it yet.</summary>
public interface ICharacterSheetService;

/// <summary>Where an inventory's screens find the rules that belong to it.</summary>
public class InventoryServices
{
    ILevelUpService? _levelUpService;
    ICharacterSheetService? _characterSheetService;

    public ILevelUpService levelUpService =>
        _levelUpService.OrNull() ?? throw new InvalidOperationException("ILevelUpService not registered.");

    [LiveOrNull]
    internal ILevelUpService? LevelUpsIfAny => _levelUpService.OrNull();

    public ICharacterSheetService characterSheetService =>
        _characterSheetService.OrNull()
        ?? throw new InvalidOperationException("ICharacterSheetService not registered.");

    public void Register(ILevelUpService service) => _levelUpService = service;

    public void Register(ICharacterSheetService service) => _characterSheetService = service;
}

/// <summary>Everything an item screen shows of the next upgrade, and the action behind its button.</summary>
public class LevelUpUIData
{
    public required ItemEntry itemEntry;
    public bool validLevelUp;
    public bool rvNeeded;
    public bool hasEnoughCurrnecy;
    public bool maxLevel;

    /// <summary>Takes the pressed button, towards which the spent currency flies.</summary>
    public required Action<SceneObject?> upgradeButtonClickedAction;
    public required Dictionary<string, float> nextUpgradeValues;
    public required Dictionary<string, int> currentCurrencyCostDict;
    public (string? Name, int Amount) currentReqDict;

    /// <summary>Only for buildings.</summary>
    public Dictionary<string, int>? currentOtherItemLevelDict;
}

/// <summary>What an upgrade has just changed, for the text box that tells the player.</summary>
public readonly record struct LevelledUpUIInfo(
    Sprite? itemIcon,
    Dictionary<string, (Sprite? Icon, float Before, float Change, bool Flag)> stats
);
