namespace Duskline.Game;

/// <summary>Fills the inventory page with cards.</summary>
public sealed partial class EquipmentManager
{
    const float CardsStand = 0.25f;
    [State] public bool uiSpawned;
    [State] public bool uiOpen;
    [State] public EquipmentMenu? equipmentMenu;
    [State] public KVR_UIElement? uiElement;

    /// <summary>The page begins with the gun that he carries there.</summary>
    [State] public int FirstShownSlot;

    /// <summary>The page is there: it gets his guns, those he can buy, and all else that he holds.</summary>
    public void EquipmentMenuSpawned(EquipmentMenu menu, KVR_UIElement? element)
    {
        uiSpawned = true;
        equipmentMenu = menu;
        uiElement = element;
        Run(FillWhenHeHasGuns(menu));
    }

    IEnumerator<Wait> FillWhenHeHasGuns(EquipmentMenu menu)
    {
        yield return Wait.Until(() => !menu.Alive() || HasGun());
        if (!menu.Alive())
            yield break;
        foreach (var item in MenuItems())
            menu.SpawnItemUI(item);
        Tween.Call(CardsStand, menu.RefreshLayoutGroups).RealTime().Link(menu);
    }

    bool HasGun()
    {
        foreach (var entry in owned?.GetEntries() ?? [])
            if (IsGun(entry.kvrItem))
                return true;
        return false;
    }

    List<SpawnableItem> MenuItems()
    {
        var held = owned!.GetEntries().Select(entry => entry.kvrItem).OfType<SpawnableItem>().ToList();
        var guns = held.Where(IsGun).OrderBy(gun => gun.Name, StringComparer.Ordinal);
        var forSale = Database
            .Values.OfType<GunItem>()
            .Where(gun => IsGun(gun) && gun.unlockable && !held.Contains(gun))
            .OrderBy(gun => gun.Name, StringComparer.Ordinal);
        var others = held
            .Where(item => !IsGun(item) && otherAcceptedTypes.Contains(item.Category))
            .OrderBy(item => item.Category);
        return [.. guns, .. forSale, .. others];
    }

    /// <summary>The window is closed for good.</summary>
    public void EquipmentMenuGone(EquipmentMenu menu)
    {
        if (equipmentMenu != menu)
            return;
        (equipmentMenu, uiElement, uiSpawned, FirstShownSlot) = (null, null, false, 0);
    }

    public void EquipmentMenuOpened() => uiOpen = true;

    public void EquipmentMenuClosed()
    {
        OnEquipmentMenuClosed.Raise();
        uiOpen = false;
    }
}
