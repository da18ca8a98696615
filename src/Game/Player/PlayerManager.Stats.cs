namespace Duskline.Game;

/// <summary>How strong he is, and whether that is enough for what waits ahead.</summary>
public sealed partial class PlayerManager
{
    internal const string CharacterItem = "Character";
    const float NoticeTime = 3;

    /// <summary>Percent taken off each hit.</summary>
    [State] public float armor;
    [State] public float shield;

    /// <summary>Seconds of a reload before his own speed counts.</summary>
    public float BaseReloadSpeed = 1.7f;
    [State] public float ReloadSpeedMultipliar = 1;

    /// <summary>Seconds of his next reload.</summary>
    [State] public float ReloadSpeed = 1.7f;

    public void UpdatePlayerStats()
    {
        if (
            Here.Items?.DefaultInventory.OrNull()
                is not { Ready: true } inventory
            || inventory.GetAllStatsCurrentValues(CharacterItem) is not { } stats
        )
            return;
        foreach (var (stat, value) in stats)
            switch (stat)
            {
                case "Armor":
                    armor = value;
                    break;
                case "Shield":
                    shield = value;
                    break;
                case "Health":
                    GrowHealth(value);
                    break;
                case "Reload Speed":
                    ReloadSpeedMultipliar = value > 0 ? value : 1;
                    ReloadSpeed = BaseReloadSpeed / ReloadSpeedMultipliar;
                    break;
            }
    }

    /// <summary>What he gains at most he gains at once.</summary>
    void GrowHealth(float most)
    {
        if (!_health.Alive())
            return;
        float gain = most - _health.MaxHealth;
        _health.MaxHealth = most;
        if (gain != 0)
        {
            _health.Health = _health.CurrentHealth + gain;
            StoreHealth();
        }
        _health.RefreshBars();
    }

    /// <summary>The player has begun a level.</summary>
    public void PlayPressed()
    {
        AssignStatusInGames();
        Run(CheckPlayerLevel());
    }

    public IEnumerator<Wait> CheckPlayerLevel()
    {
        if (Here.Items?.DefaultInventory.OrNull() is not { } inventory)
            yield break;
        if (inventory.GetItemEntry(CharacterItem) is not { } character)
            yield break;
        yield return Wait.Until(() => CurrentGun.Alive());
        int enemies = NextEnemyLevel();
        // Only what he knows how to change, and can pay: else it would be said at the start of nearly every level.
        if (
            character.currentLevel < enemies
            && characterOnboardingCompleted
            && Here.Game?.IsCharacterUpgradable() == true
        )
            Notice("I Need Stronger Gear...");
        else if (
            inventory.GetItemEntry(CurrentGun!.GunItem?.Name) is { } gun
            && gun.currentLevel < enemies
            && gunOnboardingCompleted
            && Here.Game?.IsOwnGunUpgradable() == true
        )
            Notice("I Need Stronger Weapons...");
    }

    /// <summary>On the fight's display, or it would lie over the settings and the backpack.</summary>
    internal static void Notice(string text) =>
        Here.Screens?.SpawnDefaultTextbox(text, NoticeTime, Here.Game?.currentInGame.OrNull()?.Object);

    int NextEnemyLevel()
    {
        if (NextStop.OrNull() is not { } stop)
            return -1;
        foreach (var enemy in stop.Enemies)
            return enemy.OrNull()?.EnemyLevel ?? -1;
        foreach (var enemy in stop.DeadList)
            return enemy.OrNull()?.EnemyLevel ?? -1;
        // They come only when he does: by then it would be too late to tell him.
        if (stop.BringsEnemies)
            return Here.Game?.RequestLevelScalingValue() ?? -1;
        foreach (var enemy in _enemyLevelManager!._allEnemyList)
            return enemy.OrNull()?.EnemyLevel ?? -1;
        return -1;
    }
}
