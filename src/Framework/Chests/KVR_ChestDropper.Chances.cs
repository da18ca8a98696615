using System.Globalization;
using System.Text;
using Duskline.Framework;

namespace quillmoor.chestsytem.runtime;

/// <summary>How likely each chest is, and changes to chests by number.</summary>
public sealed partial class KVR_ChestDropper
{
    const int TestDraws = 1000;

    public record struct Test_ChestAndDroppped(KVR_ChestData chest, int dropped);

    [State]
    public List<Test_ChestAndDroppped> Test_ChestAndDrops = [];

    /// <summary>A chest's share is that of its rarity's weight.</summary>
    public void CalculateDropChances()
    {
        var chests = GetPossibleChests();
        WeightAndCounts.Clear();
        foreach (var chest in chests)
        {
            var weight = WeightOf(chest);
            var known = WeightAndCounts.FindIndex(one => one.weight == weight);
            if (known < 0)
                WeightAndCounts.Add(new(weight, 1));
            else
                WeightAndCounts[known] = new(weight, WeightAndCounts[known].count + 1);
        }
        float sum = 0;
        foreach (var (weight, count) in WeightAndCounts)
            sum += weight * count;
        foreach (var chest in chests)
            chest.SetDropChance(WeightOf(chest) / sum * 100, chestDropGroup);
    }

    float WeightOf(KVR_ChestData chest) => chestSystem.chestsManager?.GetRarityWeight(chest.rarity) ?? 1;

    public void CalculateContentDropChances()
    {
        foreach (var chest in GetPossibleChests())
            chest.CalculateContentDropChances();
    }

    public void SetNewDropGroup(KVR_ChestDropGroup? newGroup)
    {
        chestDropGroup = newGroup;
        CalculateDropChances();
        CalculateContentDropChances();
    }

    /// <summary>A dropper in a level hands its chests to the scene's own system.</summary>
    public void SetSingletonDropGroup()
    {
        if (KVR_ChestSystemSingleton.Instance.OrNull()?.ChestSystem.OrNull() is not { } system)
            return;
        system.chestDropper.chestSystem = system;
        system.chestDropper.SetNewDropGroup(chestDropGroup);
    }

    public void SetSingletonDropGroupAndOpenChest()
    {
        SetSingletonDropGroup();
        OpenRandomChest();
    }

    /// <param name="chestID">Of the first chest that has it.</param>
    /// <param name="items">What it holds from now on.</param>
    /// <param name="amounts">Of each item.</param>
    /// <param name="sprites">Not needed: an item has its own picture.</param>
    /// <param name="inventoryNames">Where each item goes.</param>
    public void ChangeChestContents(
        int chestID,
        IReadOnlyList<KVR_Item> items,
        IReadOnlyList<int> amounts,
        IReadOnlyList<Sprite>? sprites,
        IReadOnlyList<string> inventoryNames
    ) =>
        GetPossibleChests()
            .Find(chest => chest.chestID == chestID)
            ?.ChangeChestContents(items, amounts, inventoryNames);

    /// <param name="index">Place in the list, not the chest's own number.</param>
    /// <param name="sprites">Closed, waiting, ready.</param>
    public void ChangeChestStateSprites(int index, List<Sprite> sprites) =>
        GetPossibleChests().ElementAtOrDefault(index)?.ChangeChestStateSprites(sprites);

    /// <inheritdoc cref="ChangeChestStateSprites"/>
    public void ChangeChestTimer(int index, int minutes) =>
        GetPossibleChests().ElementAtOrDefault(index)?.ChangeChestTimer(minutes);

    /// <summary>For designers: draws many chests and logs how often each came.</summary>
    public void Test_DropChances()
    {
        defaulted = 0;
        Test_ChestAndDrops.Clear();
        for (var i = 0; i < TestDraws; i++)
        {
            if (RequestWeightedChest() is not { } chest)
                return;
            var known = Test_ChestAndDrops.FindIndex(one => one.chest == chest);
            if (known < 0)
                Test_ChestAndDrops.Add(new(chest, 1));
            else
                Test_ChestAndDrops[known] = new(chest, Test_ChestAndDrops[known].dropped + 1);
        }
        Test_ChestAndDrops.Sort((a, b) => a.chest.chestID.CompareTo(b.chest.chestID));
        var report = new StringBuilder();
        foreach (var (chest, dropped) in Test_ChestAndDrops)
            report.Append(CultureInfo.InvariantCulture, $"Chest: {chest.chestID} Dropped: {dropped} times\n");
        report.Append(CultureInfo.InvariantCulture, $"Defaulted: {defaulted}");
        Log.Info(report.ToString(), this);
    }
}
