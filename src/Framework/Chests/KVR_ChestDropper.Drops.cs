namespace quillmoor.chestsytem.runtime;

/// <summary>Chests that go to the places of the system.</summary>
public sealed partial class KVR_ChestDropper
{
    public void DropRandomChest()
    {
        if (GetPossibleChests() is { Count: > 0 } chests)
            DropChestWithIndex(World.Random.Range(0, chests.Count));
    }

    public void DropChestWithIndex(int index) => Drop(GetPossibleChests().ElementAtOrDefault(index));

    public void DropChestWithID(int id) => Drop(GetPossibleChests().Find(chest => chest.chestID == id));

    public void DropChestWithName(string name) =>
        Drop(GetPossibleChests().Find(chest => chest.chestName == name));

    /// <summary>The rarer, the more seldom; nothing that this system filters out or has not unlocked.</summary>
    public void DropWeightedChest(KVR_ChestSystem chestSystem) =>
        Drop(RequestWeightedChestWithFilters(chestSystem));

    /// <summary>One after the other, then from the start again.</summary>
    public void DropSequentialChest(int currentIndex) => Drop(RequestSequentialIntervalChest(currentIndex));

    void Drop(KVR_ChestData? chest)
    {
        if (chest is not null)
            chestSystem.CheckSlotsAndTryToAssign(chest, askToOpenIfNoSlotFound: true);
    }
}
