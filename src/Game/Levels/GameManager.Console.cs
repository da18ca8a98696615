namespace Duskline.Game;

/// <summary>Buttons on the developers' console that make a fight easy.</summary>
public sealed partial class GameManager
{
    const int Plenty = 99999;
    const float FastestFire = 20;

    protected override void Start()
    {
        if (App.IsDevelopment)
            AddDebugButtons();
    }

    /// <summary>Where there is a console.</summary>
    public void AddDebugButtons()
    {
        if (KVR_Console.Instance.OrNull() is not { } console)
            return;
        AddForGun("Damage", static gun => gun.Damage = Plenty);
        AddForGun("Fire Rate", static gun => gun.fireRate = FastestFire);
        AddForGun("Ammo", static gun => gun.currentBullets = gun.magazineSize = Plenty);
        console.SpawnButton("All Consumables x1", AddConsumables);

        void AddForGun(string name, Action<Gun> change) =>
            console.SpawnButton(
                name,
                () =>
                {
                    if (_playerManager.OrNull()?.CurrentGun.OrNull() is { } gun)
                        change(gun);
                }
            );
    }

    static void AddConsumables()
    {
        if (Here.Items?.DefaultInventory is not { } owned)
            return;
        foreach (var item in owned.Config.itemDatabase.Values)
            if (item.Category == ItemCategory.Consumable)
                owned.AddItem(item.Name);
    }
}
