using quillmoor.uimanager.runtime;

namespace Duskline.Game;

/// <summary>The chest at the end of a segment: what it gives serves until the next defeat.</summary>
public sealed partial class GameManager
{
    public void OpenChestMenu() => OpenChestMenu(null, false);

    public void OpenChestMenu(Action? onClosed, bool newNoteActivate)
    {
        IsChestMenuActive = true;
        SwitchInGame(false);
        OnOpenChestMenu?.Invoke();
        KVR_UIManager.Instance.OrNull()?.SpawnPopupWithAssetReference(
            upgradeMenuPrefab,
            null,
            ShowChest,
            () =>
            {
                onClosed?.Invoke();
                ChestClosed();
            }
        );
    }

    void ChestClosed()
    {
        IsChestMenuActive = false;
        activeChestMenu = null;
        EquipmentManager.Instance.OrNull()?.SpawnSlottedGuns();
        if (!IsInventoryActive)
            ResumePlay();
        OnCloseChestMenu?.Invoke();
    }

    void ShowChest(KVR_UIElement popup)
    {
        activeChestMenu = popup;
        ShowBadgeOnChest(popup);
        TrySpawnNextEnvironmentFromLastChestPopup();
        var (level, stop) = currentLevelAndTriggerIndex;
        var key = $"ChestClaimed_{level}_{stop}";
        if (PlayerPrefsKVR.GetBool(key, false))
            ShowClaimed(popup);
        else
            SetupChest(
                popup,
                () =>
                {
                    PlayerPrefsKVR.SetBool(key, true);
                    ShowContinue(popup);
                    ShowClaimed(popup);
                }
            );
        Bind(Slot(popup.buttons, 3), OpenInventoryFromChestMenu);
    }

    void ShowBadgeOnChest(KVR_UIElement popup) =>
        Slot(popup.gameObjects, 2).OrNull()?.SetActive(IsBackpackNotificationActive());

    static void ShowContinue(KVR_UIElement popup)
    {
        if (popup.Alive())
            Slot(popup.gameObjects, 0).OrNull()?.SetActive(true);
    }

    static void ShowClaimed(KVR_UIElement popup)
    {
        if (!popup.Alive())
            return;
        Slot(popup.buttons, 2).OrNull()?.Object.SetActive(false);
        Slot(popup.gameObjects, 1).OrNull()?.SetActive(true);
    }

    /// <summary>Lets the button open the chest; what is in it belongs to the player.</summary>
    public void SetupChest(KVR_UIElement upgradeMenu, Action opened)
    {
        _playerManager.OrNull()?.StopStatusDrain();
        if (Slot(upgradeMenu.buttons, 2).OrNull() is { } open)
            open.OnClick.Add(opened);
        upgradeMenu.PreCloseAction.Add(() => _playerManager.OrNull()?.StartStatusDrain());
    }

    /// <summary>The road goes on behind the last chest: it is built while the player looks into it.</summary>
    public void TrySpawnNextEnvironmentFromLastChestPopup()
    {
        if (
            _playerManager.OrNull() is { } player
            && EnvironmentManager.Instance.OrNull() is { } road
            && GetEnteredEnvironmentLevelManager().OrNull() is { } registry
            && registry.IsLastChestTrigger(player.CurrentPlayerTrigger)
        )
            road.EnsureNextEnvironmentSpawnedForCurrent();
    }

    public EnemyLevelManager? GetEnteredEnvironmentLevelManager() =>
        EnvironmentManager.Instance.OrNull()?.GetCurrentEnvironment().OrNull()?.EnemyLevelManager.OrNull()
        ?? _enemyLevelManager;

    /// <summary>New guns from a chest are used at once; ammunition comes with those he has.</summary>
    void TakeTemporaryGuns(IReadOnlyList<(string Name, int Amount, string Inventory)> found)
    {
        if (
            EquipmentManager.Instance.OrNull() is not { } equipment
            || KVR_InventoryInstance.Instance.OrNull()?.DefaultInventory is not { } owned
        )
            return;
        foreach (var (name, _, _) in found)
        {
            if (KVR_ItemDatabaseConfig.Instance?.itemDatabase.GetValueOrDefault(name) is not GunItem gun)
                continue;
            if (owned.GetQuantity(name) < 2)
                equipment.SpawnAndSetupTempGun(gun);
            else if (Holds(equipment, gun))
                equipment.AddTemporaryBullets();
        }
    }

    static bool Holds(EquipmentManager equipment, GunItem gun)
    {
        foreach (var held in equipment.currentGunInfos.Values)
            if (held.GunItem.Name == gun.Name)
                return true;
        return false;
    }

    public void SpawnTempGun(GunItem gun)
    {
        KVR_InventoryInstance.Instance.OrNull()?.DefaultInventory?.AddItem(gun.Name, 1);
        EquipmentManager.Instance.OrNull()?.SpawnAndSetupTempGun(gun);
    }
}
