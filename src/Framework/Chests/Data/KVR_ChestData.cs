using System.Globalization;
using Duskline.Framework;

namespace quillmoor.chestsytem.runtime;

/// <summary>One kind of chest: what is in it, how rare it is and how it looks.</summary>
public sealed class KVR_ChestData : Asset
{
    public string chestName = "";
    public KVR_ChestsManager.Rarity rarity;

    /// <summary>Saved games know chests by it.</summary>
    public int chestID;
    public int timerInMinutes;

    /// <summary>Levels to play until it is ready.</summary>
    public int intervalNeededToOpen = 1;
    public bool intervalRequireRV = true;

    /// <summary>So many of the contents come out. Below 0, or more than there are: all.</summary>
    public int contentOpenAmount = -1;
    public List<Content> Contents = [];

    /// <summary>Closed, waiting, ready.</summary>
    [State]
    public List<Sprite> chestStateSprites = [];

    /// <summary>Percent, among the chests it was last compared with.</summary>
    [State]
    public float dropChance;

    [State]
    public string DropGroupDisplay = "N/A";

    public string DropChanceDisplay =>
        string.Create(CultureInfo.CurrentCulture, $"{dropChance:F1}% in Group {DropGroupDisplay}");

    /// <summary>Only some of the contents come out, taken by their drop rates.</summary>
    internal bool IsRolled => contentOpenAmount >= 0 && contentOpenAmount < Contents.Count;

    public Color GetRarityColor() => KVR_ChestsManager.GetRarityColor(rarity);

    /// <summary>Whole percents that add up to 100; what rounding leaves over goes to the first.</summary>
    public void CalculateContentDropChances()
    {
        var total = 0;
        foreach (var content in Contents)
            total += content.DropRate;
        var left = 100;
        foreach (var content in Contents)
            left -= content.DropChance = total == 0 ? 0 : content.DropRate * 100 / total;
        if (Contents.Count > 0)
            Contents[0].DropChance += left;
    }

    public void SetDropChance(float newChance, KVR_ChestDropGroup? chestDropGroup)
    {
        dropChance = newChance;
        DropGroupDisplay = chestDropGroup?.Name ?? "ALL";
    }

    public void SetDropChance(float newChance) => dropChance = newChance;

    /// <summary>The lists belong together, place by place.</summary>
    public void ChangeChestContents(
        IReadOnlyList<KVR_Item> items,
        IReadOnlyList<int> contentAmounts,
        IReadOnlyList<string> inventoryNames
    )
    {
        Contents.Clear();
        for (var i = 0; i < items.Count; i++)
            Contents.Add(new(items[i], contentAmounts[i], inventoryNames[i]));
    }

    /// <summary>The former list is shared with other chests and stays as it is.</summary>
    public void ChangeChestStateSprites(List<Sprite> sprites) => chestStateSprites = sprites;

    public void ChangeChestTimer(int minutes) => timerInMinutes = minutes;
}
