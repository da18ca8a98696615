using Duskline.Framework;

namespace quillmoor.chestsytem.runtime;

/// <summary>Decides which chest the player gets: the rarer, the more seldom.</summary>
public sealed partial class KVR_ChestDropper : Component
{
    /// <summary>So many chests of one weight.</summary>
    public record struct WeightAndCount(float weight, int count);

    public KVR_ChestSystem chestSystem = null!;
    public KVR_ChestsManager? chestsManager;

    /// <summary>None: all chests of the scene's system.</summary>
    public KVR_ChestDropGroup? chestDropGroup;

    /// <summary>Draws that found nothing and took the first chest.</summary>
    [State]
    public int defaulted;

    [State]
    public List<WeightAndCount> WeightAndCounts = [];

    /// <summary>The asset's own list, not a copy.</summary>
    public List<KVR_ChestData> GetPossibleChests()
    {
        if (chestDropGroup is not null)
            return chestDropGroup.PossibleChests;
        var system = KVR_ChestSystemSingleton.Instance.OrNull()?.ChestSystem.OrNull() ?? chestSystem.OrNull();
        return system.OrNull()?.allChestDatas?.ChestDatas ?? [];
    }

    public KVR_ChestData? RequestWeightedChest() => Draw(static _ => true);

    /// <summary>Leaves out chests with something that is filtered out or not unlocked.</summary>
    public KVR_ChestData? RequestWeightedChestWithFilters(KVR_ChestSystem chestSystem) =>
        Draw(chestSystem.Allows);

    public KVR_ChestData? RequestWeightedIntervalChest(KVR_ChestSystem chestSystem) =>
        RequestWeightedChestWithFilters(chestSystem);

    /// <summary>Any, whatever its rarity.</summary>
    public KVR_ChestData? RequestIntervalChest() =>
        GetPossibleChests() is { Count: > 0 } chests ? chests[World.Random.Range(0, chests.Count)] : null;

    /// <summary>One after the other, then from the start again.</summary>
    public KVR_ChestData? RequestSequentialIntervalChest(int currentIndex) =>
        GetPossibleChests() is { Count: > 0 } chests
            ? chests.ElementAtOrDefault(currentIndex % chests.Count)
            : null;

    KVR_ChestData? Draw(Func<KVR_ChestData, bool> allowed)
    {
        var chests = GetPossibleChests();
        if (chests.Count == 0)
        {
            Log.Error("No possible chests found in the chest drop group.", this);
            return null;
        }
        // Another dropper may have drawn from some of them, and left them its own chances.
        if (chestSystem.Alive() && !chestSystem.sequentialChestDropping)
            CalculateDropChances();
        float total = 0;
        foreach (var chest in chests)
            if (allowed(chest))
                total += chest.dropChance;
        float drawn = World.Random.Range(0f, total),
            sum = 0;
        foreach (var chest in chests)
            if (allowed(chest) && drawn <= (sum += chest.dropChance))
                return chest;
        defaulted++;
        return chests[0];
    }

    /// <summary>Puts a chest's things into an inventory, without any show.</summary>
    public void OpenRandomChest(KVR_Inventory inventory)
    {
        foreach (var content in RequestWeightedChest()?.Contents ?? [])
            inventory.AddItem(content.Name, content.Amount);
    }

    public void OpenRandomChest() => KVR_ChestSystemSingleton.Instance.OrNull()?.OpenRandomChest();

    public void OpenRandomChest(SceneObject transform) =>
        KVR_ChestSystemSingleton.Instance.OrNull()?.OpenRandomChest(transform);
}
