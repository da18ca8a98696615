namespace Duskline.Game;

/// <summary>
/// The way through the backpack that he is led once, for content and for those who begin it; <see cref="GearHints"/>
/// does the rest.
/// </summary>
public sealed partial class PlayerManager
{
    public string statusOnboardingKey = "OnBoarding_Status";
    public string gunOnboardingKey = "OnBoarding_GunUpgrade";
    public string characterOnboardingKey = "OnBoarding_CharacterUpgrade";

    /// <summary>Says in a line why he should open the backpack.</summary>
    public AssetRef<Template> gearPointerPrefab;
    GearHints? hints;

    internal GearHints Hints
    {
        get
        {
            if (!hints.Alive())
                hints = Get<GearHints>().OrNull() ?? Object.Add<GearHints>();
            return hints;
        }
    }

    public bool statusOnboardingCompleted
    {
        get => Hints.KnowsFood;
        set => Hints.KnowsFood = value;
    }
    public bool gunOnboardingCompleted
    {
        get => Hints.KnowsGunUpgrades;
        set => Hints.KnowsGunUpgrades = value;
    }
    public bool characterOnboardingCompleted
    {
        get => Hints.KnowsOwnUpgrades;
        set => Hints.KnowsOwnUpgrades = value;
    }

    /// <summary>One chain of hints runs at a time.</summary>
    public bool isOnboardingOpen => Hints.IsOpen;

    public void OnItemAddedForUI(ItemEntry entry, int quantity) => Hints.NoteItem(entry, quantity);

    public void CheckGunUpgradeOnboarding() => Hints.CheckGun();

    public void CheckCharacterUpgradeOnboarding() => Hints.CheckCharacter();

    /// <summary>He knows how to eat and drink.</summary>
    public void StatusOnboaringCompleted() => Hints.FoodIsKnown();

    public void OnboardingInsideBackpack(string key, Action? onClosed) =>
        Hints.PointAtBackpack(key, onClosed);

    public void OnboardingInsideBackpackWithInfo(
        string key,
        List<string> words,
        LocalizationData data,
        Action? onClosed
    ) => Hints.PointAtBackpackWithWords(key, words, data, onClosed);

    public void OnboardingInsideInventoryTab(string key, Action? onClosed) =>
        Hints.PointIntoBackpack(key, onClosed);

    public void OnboardingInsideInventoryTab(KVR_Item target, string key, Action? onClosed) =>
        Hints.PointIntoBackpack(target, key, onClosed);

    public void OnboardingInsideInventoryTabWithInfo(
        string key,
        List<string> words,
        LocalizationData data,
        Action? onClosed
    ) => Hints.PointAtPageWithWords(key, words, data, onClosed);

    public void OnboardingInsideInventoryTabWithInfo(
        KVR_Item target,
        string key,
        List<string> words,
        LocalizationData data,
        Action? onClosed
    ) => Hints.PointAtPageWithWords(target, key, words, data, onClosed);

    public void WaitUntilInventoryMenu(Action callback) => Hints.WhenBackpackIsOpen(callback);

    public IEnumerator<Wait> WaitForOnboardingItemsToBeSpawned(
        KVR_Item target,
        string key,
        Action? onClosed
    ) => Hints.PointAtCard(target, key, onClosed);

    public IEnumerator<Wait> WaitForOnboardingItemDetailsInsideInventory(
        string key,
        int button,
        Action? onClosed
    ) => Hints.PointInDetails(key, button, onClosed);

    public IEnumerator<Wait> WaitForOnboardingItemDetailsInsideCharacter(
        string key,
        int button,
        Action? onClosed
    ) => Hints.PointAtSoldier(key, button, onClosed);
}
