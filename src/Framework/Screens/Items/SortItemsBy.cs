namespace quillmoor.uimanager.runtime;

/// <summary>What stands first in the inventory window.</summary>
public enum SortItemsBy
{
    Rarity = 0,
    Level = 1,
}
