namespace Duskline.Framework;

/// <summary>What the button shows: a video, a ticket, or that there is neither.</summary>
public sealed partial class KVR_AdsButton
{
    KVR_Inventory? inventory;

    static KVR_Item? Ticket => Config is { TicketSystem: true } config ? config.ticketItem : null;

    void OnRvAvailabilityChanged(bool isAvailable) => RefreshAvailabilityState(isAvailable);

    void RefreshAvailabilityState(bool rvAvailable)
    {
        int tickets = CountTickets();
        bool showsTicket = tickets > 0 && ticketIconRoot.Alive();
        bool isAvailable = rvAvailable || tickets > 0;
        availableObjects.SetActive(isAvailable);
        unavailableObjects.SetActive(!isAvailable);
        SetAdImages(isAvailable && !showsTicket);
        ticketIconRoot.OrNull()?.SetActive(showsTicket);
        if (ticketIconImage.Alive())
        {
            ticketIconImage.Enabled = showsTicket && Ticket?.Icon is not null;
            if (showsTicket)
                ticketIconImage.Sprite = Ticket?.Icon;
        }
        if (!ticketValueText.Alive())
            return;
        ticketValueText.Object.SetActive(tickets > 0);
        if (tickets > 0)
            ticketValueText.Text = NumberText.Of(tickets);
    }

    public void SetAdImages(bool isAvailable) => adImages.SetActive(isAvailable);

    static int CountTickets() =>
        Ticket is { } ticket && Here.Items?.Inventory() is { Ready: true } owned
            ? owned.GetQuantity(ticket.Name)
            : 0;

    void SubscribeToInventoryEvents()
    {
        if (Ticket is not null)
            Here.Items?.OnInventoryLoadedAndReady(FollowInventory);
    }

    void FollowInventory(KVR_Inventory? owned)
    {
        UnsubscribeFromInventoryEvents();
        if (!this.Alive() || owned is null)
            return;
        inventory = owned;
        owned.ItemAdded += OnInventoryItemChanged;
        owned.ItemRemoved += OnInventoryItemChanged;
        owned.ItemQuantityChanged += OnInventoryItemChanged;
    }

    void UnsubscribeFromInventoryEvents()
    {
        if (inventory is null)
            return;
        inventory.ItemAdded -= OnInventoryItemChanged;
        inventory.ItemRemoved -= OnInventoryItemChanged;
        inventory.ItemQuantityChanged -= OnInventoryItemChanged;
        inventory = null;
    }

    void OnInventoryItemChanged(string itemName, int quantity)
    {
        if (Ticket?.Name == itemName)
            RefreshAvailabilityState(KVR_Ads.Instance.OrNull()?.rvAvailable ?? false);
    }
}
