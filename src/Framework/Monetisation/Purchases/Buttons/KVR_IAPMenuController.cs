namespace Duskline.Framework;

/// <summary>Puts the store's goods on a page, and opens, closes and removes them.</summary>
public sealed partial class KVR_IAPMenuController : Component
{
    public AssetRef<Template> iapMenuReference;
    public SceneObject? iapMenuParent;

    [State] public KVR_IAPMenu? iapMenu;

    /// <summary>There, or on their way: a second call changes nothing.</summary>
    [State] public bool menuSpawned;

    public void SpawnIAPMenu() => SpawnIAPMenu(true);

    public void SpawnIAPMenu(bool spawnOpened)
    {
        if (menuSpawned || Here.Screens is not { } screens)
            return;
        menuSpawned = true;
        screens.SpawnPopup(
            new(iapMenuReference.Key, iapMenuParent, default, spawnOpened),
            onUISpawned: menu => iapMenu = menu.Get<KVR_IAPMenu>(),
            onFailed: () => menuSpawned = false
        );
    }

    public void OpenIAPMenu() => Menu?.Open();

    public void CloseIAPMenu() => Menu?.Close();

    public void DestroyIAPMenu()
    {
        if (Menu is not { } menu)
            return;
        Here.Screens?.Destroy(menu);
        (iapMenu, menuSpawned) = (null, false);
    }

    [LiveOrNull]
    KVR_UIElement? Menu => iapMenu.OrNull()?.uiElement.OrNull();
}
