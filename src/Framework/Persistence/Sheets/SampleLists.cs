namespace Duskline.Framework;

/// <summary>What a character or an item costs.</summary>
public enum UnlockType
{
    Free,
    Coin,
    Ads,
    Gem,
}

/// <summary>A list of characters kept in a spreadsheet: the pattern for tables of one's own.</summary>
public sealed class CharacterConfigList : Asset
{
    public string sheetId = "";
    public string gridId = "";
    public List<CharacterConfig> characters = [];

    public void Sync() => ReadSheets.FillData<CharacterConfig>(sheetId, gridId, rows => characters = rows);

    public void OpenSheet() => ReadSheets.OpenUrl(sheetId, gridId);
}

/// <summary>A row of the characters' sheet.</summary>
public sealed class CharacterConfig
{
    public string characterName = "";
    public Sprite? characterAvatar;
    public string hp = "";
    public string damage = "";
    public string unlockLevel = "";
    public UnlockType unlockType;
    public string unlockCost = "";
    public List<int> upgradeCost = [];
}

/// <summary>A list of items kept in a spreadsheet: the pattern for tables of one's own.</summary>
public sealed class ItemConfigList : Asset
{
    public string sheetId = "";
    public string gridId = "";
    public List<ItemConfig> items = [];

    public void Sync() => ReadSheets.FillData<ItemConfig>(sheetId, gridId, rows => items = rows);

    public void Open() => ReadSheets.OpenUrl(sheetId, gridId);
}

/// <summary>A row of the items' sheet.</summary>
public sealed class ItemConfig
{
    public string name = "";
    public Sprite? avatar;
    public int damage;
    public int price;
    public UnlockType costType;
}
