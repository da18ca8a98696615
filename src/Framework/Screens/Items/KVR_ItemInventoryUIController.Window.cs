using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>A window with all that the inventory holds: gear piece by piece, then the rest by its kind.</summary>
public sealed partial class KVR_ItemInventoryUIController
{
    /// <summary>The window; without one there is none to open.</summary>
    public AssetRef<Template> uiRoot;
    public AssetRef<Template> itemUi;
    public AssetRef<Template> itemLayoutUi;
    public AssetRef<Template> categoryHeaderUi;
    public AssetRef<Template> inventoryInfoUi;
    public SceneEvent InventoryOpenedEvent = new();
    public SceneEvent InventoryClosedEvent = new();

    [State] public bool isOpen;

    /// <summary>The open window, or the last one.</summary>
    [State] public KVR_UIElement? currentUIRoot;

    public event Action<KVR_UIElement>? OnInventoryOpened;
    public event Action? OnInventoryClosed;

    /// <summary>All tiles stand.</summary>
    public event Action? OnItemSpawnDone;

    /// <summary>Asked for, but not there yet.</summary>
    bool isComing;

    KVR_Inventory? Shown => inventoryManager.OrNull()?.inventory;

    /// <summary>A window that went with the place it hung in has told nobody.</summary>
    bool IsWindowUp => isOpen && currentUIRoot.Alive();

    public void OpenInventory()
    {
        if (IsWindowUp || isComing || !uiRoot.IsSet || Shown is null || Here.Screens is not { } screens)
            return;
        isComing = true;
        screens.SpawnPopup(
            new(uiRoot.Key, itemInventoryParent),
            onUISpawned: window =>
            {
                isComing = false;
                if (this.Alive())
                    Opened(window);
            },
            onFailed: () => isComing = false
        );
    }

    public void CloseInventory() => currentUIRoot.OrNull()?.Close();

    void Opened(KVR_UIElement window)
    {
        (currentUIRoot, isOpen) = (window, true);
        window.PostCloseAction.Add(Closed);
        window.OnlyClick(StoresParts.Buttons.Sort, CycleSort);
        window.OnlyClick(StoresParts.Buttons.Info, InfoClicked);
        InventoryOpenedEvent.Raise();
        OnInventoryOpened.Raise(window);
        ForgetTiles();
        SortItems();
        ShowSort();
        SpawnTiles();

        void Closed()
        {
            isOpen = false;
            Here.Screens?.Destroy(window);
            InventoryClosedEvent.Raise();
            OnInventoryClosed.Raise();
        }
    }

    void InfoClicked() =>
        Here.Screens?.SpawnPopupWithAssetReference(
            new PopupInfo<AssetRef<Template>>(inventoryInfoUi, itemInventoryParent),
            new(["ID_InventoryInfoTitle", "ID_InventoryInfoDescription"]),
            localizationData: new(
                defaultValues:
                [
                    "Info",
                    "Here you can see all the items you have collected during your adventure. Tap on an item to see "
                        + "more details about it.",
                ]
            )
        );

    /// <summary>The word that belongs to this key, else the given text.</summary>
    public string Localize(string? key, Text? text, string defaultText, string? value = null) =>
        KVR_ItemDatabaseConfig.Localize(key ?? "", text, defaultText, value);
}
