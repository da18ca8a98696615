namespace quillmoor.chestsytem.runtime;

/// <summary>Each time a new set of chests of which the player opens only some. Nothing of it is stored.</summary>
public sealed partial class KVR_ChestSystem
{
    public bool multipleSelection;

    /// <summary>So many he may open.</summary>
    public int maxSelectAmount = 3;

    /// <summary>For a video also the rest.</summary>
    public bool offerOpenAllOnSelectionExhaust = true;
    public bool resetAndOfferNewOnEnable = true;

    /// <summary>He has opened the last one that he may.</summary>
    public SceneEvent SelectionChestsSelectionOverEvent = new();

    [State] public int currentSelectAmount;

    [State] public bool selectionChestsSpawned;

    void OfferSelection()
    {
        if (resetAndOfferNewOnEnable)
            ResetMultipleSelectionChest();
        if (selectionChestsSpawned)
            return;
        selectionChestsSpawned = true;
        for (var i = 0; i < maxDefaultSlotsNumber; i++)
            DropAChest();
    }

    public void ResetMultipleSelectionChest()
    {
        Offer.CloseWindow();
        foreach (var slot in chestSlotScripts)
            if (slot.ChestData is { } chest)
                slot.RemoveChest(chest);
        currentSelectAmount = 0;
        selectionChestsSpawned = false;
    }

    /// <summary>Counts this one. Once he has had his share, only all of them are on offer.</summary>
    internal bool MaySelect()
    {
        if (currentSelectAmount >= maxSelectAmount)
        {
            if (offerOpenAllOnSelectionExhaust)
                SelectionChestOfferOpenAllRV();
            return false;
        }
        if (++currentSelectAmount == maxSelectAmount)
            SelectionChestsSelectionOverEvent.Raise();
        return true;
    }

    internal bool MaySelectByVideo()
    {
        if (currentSelectAmount >= maxSelectAmount)
            return false;
        if (++currentSelectAmount < maxSelectAmount)
            return true;
        if (offerOpenAllOnSelectionExhaust)
            SelectionChestOfferOpenAllRV();
        SelectionChestsSelectionOverEvent.Raise();
        return true;
    }
}
