using Duskline.Framework;

namespace quillmoor.chestsytem.runtime;

/// <summary>One row of the designers' sheet: what a chest could hold. Lists are joined by "_".</summary>
public sealed class KVR_ChestItemConfig
{
    public string Order = "";
    public int chestID;
    public string chestName = "";
    public string contentNames = "";

    /// <summary>One for each name.</summary>
    public string contentAmounts = "";
    public int timerInMinutes;
    public int intervalNeededToOpen;

    /// <summary>"TRUE", or anything else for no.</summary>
    public string intervalRequireRV = "";
    public string Rarity = "";

    /// <summary>One for each name, or blank.</summary>
    public string contentChances = "";
    public string contentOpenAmount = "";
}

/// <summary>A page of a spreadsheet.</summary>
public sealed class SheetInfo
{
    public string sheetId = "";
    public string gridId = "";
}

/// <summary>
/// Takes the variants of all chests from spreadsheets: the first sheet fills the first variant, and so on.
/// </summary>
public sealed class KVR_ChestDataRemoteReader : Asset
{
    public List<SheetInfo> SheetInfos = [];
    public KVR_AllChestDatas? allChestDatas;
    public KVR_ChestsManager? kvrChestsManager;

    /// <summary>Of the sheet that was read last.</summary>
    [State] public List<KVR_ChestItemConfig> items = [];

    [State] public List<KVR_ChestData> AllChestDataPeek = [];

    [State] public List<PossibleChestData> possibleChestDatasPeek = [];

    public KVR_ItemDatabaseConfig? ItemDatabseConfig => KVR_ItemDatabaseConfig.Instance;

    /// <summary>All sheets or none: with a mistake in one of them the old variants stay.</summary>
    public void Sync()
    {
        if (allChestDatas is not { } all)
            throw new InvalidOperationException($"{Name} has no chests to fill");
        ItemDatabseConfig?.Initialize();
        var filled = all.ChestDatas.ConvertAll(chest => new PossibleChestData { chestID = chest.chestID });
        foreach (var sheet in SheetInfos)
        {
            List<KVR_ChestItemConfig>? rows = null;
            ReadSheets.FillData<KVR_ChestItemConfig>(sheet.sheetId, sheet.gridId, found => rows = found);
            if (rows is null)
                return; // the log says why
            items = rows;
            foreach (var chest in filled)
                chest.possibleChestValues.Add(ValuesOf(rows.FindAll(row => row.chestID == chest.chestID)));
            if (rows.Count != all.ChestDatas.Count)
                Log.Error(
                    $"The sheet has {rows.Count} rows for the {all.ChestDatas.Count} chests of {all.Name}"
                );
        }
        all.PossibleChestDatas = filled;
        ReadSheets.SetDirty(all);
        ShowDataDebug();
    }

    /// <summary>Several rows of one chest add their contents; for the rest the last one counts.</summary>
    PossibleChestValues ValuesOf(List<KVR_ChestItemConfig> rows)
    {
        var values = new PossibleChestValues();
        foreach (var row in rows)
        {
            values.timerInMinutes = row.timerInMinutes;
            values.intervalNeededToOpen = row.intervalNeededToOpen;
            values.intervalRequireRV = row.intervalRequireRV.Equals(
                "TRUE",
                StringComparison.OrdinalIgnoreCase
            );
            // By its exact name: a parser would take "3" and " Epic" as well. Anything else is common.
            values.rarity = Enum.GetValues<KVR_ChestsManager.Rarity>()
                .FirstOrDefault(rarity => rarity.ToString() == row.Rarity);
            if (row.contentOpenAmount != "")
                values.contentOpenAmount = Number(row, row.contentOpenAmount);
            AddContents(row, values.Contents);
        }
        return values;
    }

    void AddContents(KVR_ChestItemConfig row, List<Content> contents)
    {
        var names = row.contentNames.Split('_');
        var amounts = Numbers(row, row.contentAmounts);
        var rates = row.contentChances == "" ? null : Numbers(row, row.contentChances);
        if (amounts.Length != names.Length || rates is not null && rates.Length != names.Length)
            throw new FormatException(
                $"Chest {row.chestID}: {names.Length} names, {amounts.Length} amounts, {rates?.Length ?? 0} chances"
            );
        var inventories = kvrChestsManager?.GetInventoryNames(names);
        for (var i = 0; i < names.Length; i++)
            if (ItemDatabseConfig?.itemDatabase.GetValueOrDefault(names[i]) is { } item)
                contents.Add(new(item, amounts[i], inventories?[i] ?? "") { DropRate = rates?[i] ?? 100 });
    }

    static int[] Numbers(KVR_ChestItemConfig row, string text) =>
        [.. text.Split('_').Select(number => Number(row, number))];

    static int Number(KVR_ChestItemConfig row, string text) =>
        NumberText.TryInt(text, out int number)
            ? number
            : throw new FormatException($"Chest {row.chestID}: '{text}' is no whole number");

    /// <summary>Gives all chests the values of this variant.</summary>
    public void AssignABTestData(int index) => allChestDatas?.AssignABTestValue(index);

    public void ShowDataDebug()
    {
        AllChestDataPeek = allChestDatas?.ChestDatas ?? [];
        possibleChestDatasPeek = allChestDatas?.PossibleChestDatas ?? [];
    }

    public void OpenSheetFile()
    {
        if (SheetInfos is [var first, ..])
            ReadSheets.OpenUrl(first.sheetId, first.gridId);
    }
}
