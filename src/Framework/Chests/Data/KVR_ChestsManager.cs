using Duskline.Framework;

namespace quillmoor.chestsytem.runtime;

/// <summary>What all chests share: pictures, how often each rarity comes, and where their items go.</summary>
public sealed class KVR_ChestsManager : Asset
{
    public enum Rarity
    {
        Common = 0,
        Uncommon = 1,
        Rare = 2,
        Epic = 3,
        Legendary = 4,
    }

    const int StatePictures = 3;

    public KVR_AllChestDatas? allChestDatas;
    public List<RarityAndSprites> DefaultChestStateSprites = [];

    /// <summary>For single chests that look other than their rarity.</summary>
    public List<ChestStateSprites> IDChestStateSprites = [];
    public List<RewardData> RewardDatas = [];
    public List<RarityDropWeight> RarityDropWeights = [];

    public static Color GetRarityColor(Rarity rarity) =>
        rarity switch
        {
            Rarity.Uncommon => new(0, 1, 0),
            Rarity.Rare => new(0, 0, 1),
            Rarity.Epic => new(1, 0, 1),
            Rarity.Legendary => new(1, 0.92156863f, 0.015686275f),
            _ => Color.White,
        };

    /// <summary>Closed, waiting, ready. The list is shared: replace it, never change it.</summary>
    public List<Sprite> GetStateSprites(int chestID)
    {
        if (allChestDatas?.ChestDatas.Find(chest => chest.chestID == chestID) is not { } found)
            return [];
        foreach (var own in IDChestStateSprites)
            if (own.chestID == chestID && own.chestStateSprites is { Count: StatePictures } all)
                if (!all.Contains(null!))
                    return all;
        return DefaultChestStateSprites.Find(usual => usual.rarity == found.rarity)?.chestStateSprites ?? [];
    }

    public Sprite? GetRewardSprite(string contentName) => Reward(contentName)?.item?.CardPicture;

    public string GetInventoryName(string itemName) => Reward(itemName)?.inventoryName ?? "";

    /// <summary>Place by place; null where an item is unknown.</summary>
    public List<string?> GetInventoryNames(IEnumerable<string> itemNames) =>
        [.. itemNames.Select(name => Reward(name)?.inventoryName)];

    /// <summary>Chests with this item come only once the player has unlocked it.</summary>
    public bool GetNeedsToBeUnlocked(string itemName) => Reward(itemName)?.needsToBeUnlocked ?? false;

    public float GetRarityWeight(Rarity rarity) =>
        RarityDropWeights.Find(one => one.rarity == rarity)?.weight ?? 1;

    RewardData? Reward(string itemName) => RewardDatas.Find(reward => reward.item?.Name == itemName);
}

/// <summary>The pictures of all chests of one rarity, a state each.</summary>
public sealed class RarityAndSprites
{
    public KVR_ChestsManager.Rarity rarity;
    public List<Sprite> chestStateSprites = [];

    public Color GetRarityColor() => KVR_ChestsManager.GetRarityColor(rarity);
}

/// <summary>The pictures of one chest, a state each.</summary>
public sealed class ChestStateSprites
{
    public int chestID;
    public List<Sprite> chestStateSprites = [];
}

/// <summary>Where an item from a chest goes.</summary>
public sealed class RewardData
{
    public KVR_Item? item;
    public string inventoryName = "";
    public bool needsToBeUnlocked;
}

/// <summary>How often chests of a rarity drop, against the others.</summary>
public sealed class RarityDropWeight
{
    public KVR_ChestsManager.Rarity rarity;
    public float weight = 1;

    public Color GetRarityColor() => KVR_ChestsManager.GetRarityColor(rarity);
}
