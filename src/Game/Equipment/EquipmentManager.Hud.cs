namespace Duskline.Game;

/// <summary>What the player sees of his guns while he fights.</summary>
public sealed partial class EquipmentManager
{
    readonly HashSet<GunItem> comingHuds = [];

    void ShowGunUI(GunItem gunItem, Action? onShown)
    {
        if (
            !IsSlotted(gunItem, out int slot)
            || currentGunInfos[slot].GunUI.Alive()
            || GameManager.Instance.OrNull()?.currentInGame.OrNull()?.transforms is not [var place, ..]
            || KVR_UIManager.Instance.OrNull() is not { } screens
            || !inGameGunUiPrefab.IsSet
            || !comingHuds.Add(gunItem)
        )
            return;
        screens.SpawnPopupWithAssetReference(
            inGameGunUiPrefab,
            place,
            element =>
            {
                comingHuds.Remove(gunItem);
                if (!this.Alive() || !IsSlotted(gunItem, out int current))
                {
                    element.Destroy();
                    return;
                }
                SetupGunUI(currentGunInfos[current], element);
                element.Object.SiblingIndex = current;
                onShown?.Invoke();
            }
        );
    }

    void SetupGunUI(GunInfo info, KVR_UIElement element)
    {
        info.GunUI = element;
        if (element.images is [var picture, ..])
            picture.Sprite = info.GunItem.Icon;
        if (element.buttons is [var button, ..])
            button.OnClick.Add(() =>
            {
                if (IsSlotted(info.GunItem, out int slot))
                    TryEquipGun(slot);
            });
        var gun = info.Gun;
        if (gun.Alive())
            gun.onBulletsChanged += ShowBullets;
        OnGunEquipped += Mark;
        OnGunUIsDestroyed += Release;
        element.PreCloseAction.Add(Release);
        UpdateBullets(info);
        Mark(info);

        void ShowBullets(int loaded, int size) => UpdateBullets(info);

        void Mark(GunInfo _)
        {
            if (element.Alive() && element.gameObjects is [var mark, ..] && mark.Alive())
                mark.SetActive(IsSlotted(info.GunItem, out int slot) && slot == CurrentEquippedGunIndex);
        }

        void Release()
        {
            gun!.onBulletsChanged -= ShowBullets;
            OnGunEquipped -= Mark;
            OnGunUIsDestroyed -= Release;
        }
    }

    static void UpdateBullets(GunInfo info)
    {
        if (info.GunUI.OrNull()?.texts is [var amount, ..] && amount.Alive() && info.Gun.OrNull() is { } gun)
            amount.Text = $"{gun.currentBullets}/{gun.maxBullets}";
    }

    public void DestroyGunUIs()
    {
        foreach (var info in currentGunInfos.Values)
            World.Destroy(info.GunUI.OrNull()?.Object);
        OnGunUIsDestroyed?.Invoke();
    }
}
