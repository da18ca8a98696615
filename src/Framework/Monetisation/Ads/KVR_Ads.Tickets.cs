namespace Duskline.Framework;

/// <summary>An item that the player can spend in place of watching a video.</summary>
public sealed partial class KVR_Ads
{
    /// <summary>The inventory that holds at least one ticket, or none.</summary>
    KVR_Inventory? InventoryWithTicket() =>
        Rules is { TicketSystem: true, ticketItem: { } ticket }
        && Here.Items?.Inventory() is { Ready: true } owned
        && owned.GetQuantity(ticket.Name) > 0
            ? owned
            : null;

    bool HasTicketAvailable() => InventoryWithTicket() is not null;

    bool TryConsumeTicket(string? adTag, Action? onSuccess)
    {
        if (InventoryWithTicket() is not { } owned)
            return false;
        var placement = string.IsNullOrEmpty(adTag) ? "Ticket" : adTag;
        // Ticket and reward: he has the one or the other, whenever the game ends.
        PlayerPrefsKVR.Together(() =>
        {
            owned.RemoveItem(Rules.ticketItem!.Name, 1, null, true);
            StartTimerFromRv();
            IncrementRewardedPopupCounter();
            onSuccess?.Invoke();
        });
        RvSuccesfulEvent.Raise();
        IncrementAnalyticsStats();
        CheckAdEvents();
        Hub?.SendRewardedVideoRewardReceivedEvent("Ticket", placement);
        Hub?.SendCustomEvent(
            "TicketUsed",
            new Dictionary<string, object?> { ["ticket_used"] = 1, ["placement"] = placement }
        );
        OnRvAvailabilityChangedEvent.Raise(rvAvailable);
        return true;
    }
}
