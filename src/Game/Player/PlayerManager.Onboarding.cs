namespace Duskline.Game;

/// <summary>
/// Leads the player once, hand on hand, through the backpack: to food when he starves, to an upgrade when he
/// can first pay for it.
/// </summary>
public sealed partial class PlayerManager
{
    public string statusOnboardingKey = "OnBoarding_Status";
    public string gunOnboardingKey = "OnBoarding_GunUpgrade";
    public string characterOnboardingKey = "OnBoarding_CharacterUpgrade";
    [State] public bool statusOnboardingCompleted;
    [State] public bool gunOnboardingCompleted;
    [State] public bool characterOnboardingCompleted;

    /// <summary>One chain of hints runs at a time.</summary>
    [State] public bool isOnboardingOpen;
    bool hasNewMoney;
    bool hasNewTags;

    const string StatusWords = "LocalizaionKey_StatusOnboarding";
    const string StatusText =
        "Your hunger and thirst are decreasing over time, make sure to keep an eye on them and find something "
        + "to eat and drink!";

    static bool IsDone(string key) => PlayerPrefsKVR.GetInt(key, 0) == 1;

    void LoadOnboarding()
    {
        statusOnboardingCompleted = IsDone(statusOnboardingKey);
        gunOnboardingCompleted = IsDone(gunOnboardingKey);
        characterOnboardingCompleted = IsDone(characterOnboardingKey);
    }

    /// <summary>
    /// However a chain ends, also when the player closes the window or falls: nothing keeps his taps any
    /// more.
    /// </summary>
    void EndOnboarding()
    {
        if (!isOnboardingOpen)
            return;
        isOnboardingOpen = false;
        onboardingStep?.Stop();
        Game.OrNull()?.SetOnboardingBlockerActive(false);
    }

    // Now he fights, and a hint would take the trigger from him.
    public void OnItemAddedForUI(ItemEntry entry, int quantity)
    {
        hasNewMoney |= entry.kvrItem.Name == "Money";
        hasNewTags |= entry.kvrItem.Name == "Soldier Tag";
    }

    /// <summary>
    /// Nobody stands at this stop any more: he is shown what he can do now, one thing a stop, and goes on when he has
    /// done it.
    /// </summary>
    internal IEnumerator<Wait> LearnBeforeGoingOn()
    {
        if (isHungerCritical || isThirstCritical)
            CheckStatusOnboarding();
        if (hasNewMoney)
            CheckCharacterUpgradeOnboarding();
        if (hasNewMoney && characterOnboardingCompleted || hasNewTags)
            CheckGunUpgradeOnboarding();
        // What one hint has put off comes at the next stop.
        hasNewMoney &= isOnboardingOpen;
        hasNewTags &= isOnboardingOpen;
        if (!isOnboardingOpen)
            yield break;
        // The buttons, which the hint points at, are out of sight while he leans out.
        ZoomOutForced();
        yield return Wait.Until(() => !isOnboardingOpen && Game.OrNull() is not { IsInventoryActive: true });
    }

    void CheckStatusOnboarding()
    {
        if (
            statusOnboardingCompleted
            || isOnboardingOpen
            || Game.OrNull() is not { IsChestMenuActive: false }
            || CurrentPlayerTrigger.OrNull() is not { Chest: false }
            || StopAt(_playerTriggerIndex + 1).OrNull() is not { Chest: false }
            || isHungerCritical && FindRemedy("Hunger") is null
            || isThirstCritical && FindRemedy("Thirst") is null
        )
            return;
        var remedy = FindRemedy(isHungerCritical ? "Hunger" : "Thirst");
        if (remedy is null)
            return;
        isOnboardingOpen = true;
        OnboardingInsideInventoryTabWithInfo(
            remedy,
            statusOnboardingKey,
            [StatusWords],
            new(StatusWords, defaultValue: StatusText),
            StatusOnboaringCompleted
        );
    }

    [LiveOrNull]
    PlayerTrigger? StopAt(int index) =>
        _enemyLevelManager.OrNull()?._playerTrigger is { } stops && index < stops.Count ? stops[index] : null;

    static KVR_Item? FindRemedy(string need)
    {
        foreach (var entry in Here.Items?.DefaultInventory?.GetEntries() ?? [])
            if (entry.quantity > 0 && entry.statItem?.Stats.ContainsKey(need) == true)
                return entry.kvrItem;
        return null;
    }

    public void CheckGunUpgradeOnboarding()
    {
        if (
            gunOnboardingCompleted
            || isOnboardingOpen
            || CurrentGun.OrNull()?.GunItem is not { } gun
            || Game.OrNull() is not { IsChestMenuActive: false } game
            || !game.IsGunUpgradable()
        )
            return;
        isOnboardingOpen = true;
        OnboardingInsideInventoryTab(
            gun,
            gunOnboardingKey,
            () =>
            {
                gunOnboardingCompleted = true;
                EndOnboarding();
            }
        );
    }

    public void CheckCharacterUpgradeOnboarding()
    {
        if (
            characterOnboardingCompleted
            || isOnboardingOpen
            || Game.OrNull() is not { IsChestMenuActive: false } game
            || !game.IsCharacterUpgradable()
        )
            return;
        isOnboardingOpen = true;
        OnboardingInsideBackpack(
            characterOnboardingKey,
            () =>
                Next(
                    WaitForOnboardingItemDetailsInsideCharacter(
                        characterOnboardingKey,
                        0,
                        () =>
                        {
                            characterOnboardingCompleted = true;
                            EndOnboarding();
                        }
                    )
                )
        );
    }

    /// <summary>He knows how to eat and drink.</summary>
    public void StatusOnboaringCompleted()
    {
        if (statusOnboardingCompleted)
            return;
        statusOnboardingCompleted = true;
        PlayerPrefsKVR.SetInt(statusOnboardingKey, 1);
        EndOnboarding();
        Game.OrNull()?.SetOnboardingBlockerActive(false);
    }
}
