namespace Duskline.Game;

/// <summary>
/// A tab of the main menu behind which the inventory opens; whoever closes that is back at the battle.
/// </summary>
public sealed class InventoryTab : Component
{
    /// <summary>The inventory's page.</summary>
    public string page = "Inventory";

    /// <summary>A dot says so while the player can pay for something better.</summary>
    public bool remindsOfUpgrades;

    protected override void OnEnable()
    {
        if (remindsOfUpgrades)
            Run(Remind());
    }

    IEnumerator<Wait> Remind()
    {
        yield return Wait.Until(static () =>
            Here.Items?.DefaultInventory is not null
        );
        if (
            Here.Game is { } game
            && (game.IsGunUpgradable() || game.IsCharacterUpgradable())
        )
            Get<KVR_MainMenuButton>().OrNull()?.NotificationPipControl(true);
    }

    public void Open() => Here.Game?.OpenInventory(BackToBattle, page);

    static void BackToBattle()
    {
        if (
            KVR_MainMenuButtonsController.Instance.OrNull()?.Buttons.GetValueOrDefault("M_Battle").OrNull() is
            { } battle
        )
            battle.SelectDefaultMenu();
    }
}
