namespace Duskline.Framework;

/// <summary>A sequence of equipment rarities that an inventory hands out one after the other.</summary>
public class RandomEquipmentItemList : Asset
{
    /// <summary>
    /// Start again after the last row; else the rest is drawn with a good chance of the best.
    /// </summary>
    public bool loop = true;
    public List<RandomSlotItemInfo> randomItems = [];
    public string sheetId = "";
    public string gridId = "0";

    /// <summary>Takes the rows from the sheet.</summary>
    public void Sync() =>
        ReadSheets.FillData<RandomSlotItemInfo>(sheetId, gridId, rows => randomItems = rows);

    public void OpenSheetFile() => ReadSheets.OpenUrl(sheetId, gridId);
}

/// <summary>So many items of a rarity for a slot.</summary>
public class RandomSlotItemInfo
{
    public string Slot = "";
    public ItemRarity Rarity;
    public int Amount;
}

/// <summary>A sequence of materials that an inventory hands out one after the other.</summary>
public class RandomMaterialList : Asset
{
    /// <summary>Start again after the last row; else the rest is drawn from all rows.</summary>
    public bool loop = true;
    public List<RandomMaterialItemInfo> randomMaterials = [];
    public string sheetId = "";
    public string gridId = "0";

    /// <summary>Takes the rows from the sheet.</summary>
    public void Sync() =>
        ReadSheets.FillData<RandomMaterialItemInfo>(sheetId, gridId, rows => randomMaterials = rows);

    public void OpenSheetFile() => ReadSheets.OpenUrl(sheetId, gridId);
}

/// <summary>So many of one material.</summary>
public class RandomMaterialItemInfo
{
    /// <summary>An item's name.</summary>
    public string Material = "";
    public int Amount;
}
