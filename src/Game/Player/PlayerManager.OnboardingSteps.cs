namespace Duskline.Game;

/// <summary>The hints of a chain: the backpack, its page, the thing, the button that uses it.</summary>
public sealed partial class PlayerManager
{
    const string Inventory = "Inventory";
    const int UseButton = 6;
    const float PointerSize = 100;
    const string GearWords = "UI_HintBetterGear";

    /// <summary>Says in a line why he should open the backpack.</summary>
    public AssetRef<Template> gearPointerPrefab;
    Routine? onboardingStep;

    void Next(IEnumerator<Wait> step) => onboardingStep = Run(step);

    public void OnboardingInsideBackpack(string key, Action? onClosed) =>
        PointAtBackpack(
            (screens, button) =>
                screens.TrySpawnOnBoardingWithInfo(
                    button,
                    key,
                    [GearWords],
                    onPopupSpawned: hint => PlaceHand(hint, true),
                    onClosed: onClosed,
                    delay: 1,
                    prefab: gearPointerPrefab,
                    onLost: EndOnboarding
                )
        );

    public void OnboardingInsideBackpackWithInfo(
        string key,
        List<string> words,
        LocalizationData data,
        Action? onClosed
    ) =>
        PointAtBackpack((screens, button) =>
            screens.TrySpawnOnBoardingWithInfo(
                button,
                key,
                words,
                data,
                default,
                hint => PlaceHand(hint, false),
                onClosed,
                1,
                onLost: EndOnboarding
            )
        );

    void PointAtBackpack(Func<KVR_UIManager, Button, bool> point)
    {
        if (
            Game.OrNull() is not { IsChestMenuActive: false, IsInventoryActive: false } game
            || game.currentInGame.OrNull()?.ButtonAt(1) is not { } backpack
            || Here.Screens is not { } screens
        )
        {
            EndOnboarding();
            return;
        }
        game.SetOnboardingBlockerActive(true);
        if (!point(screens, backpack))
            EndOnboarding();
    }

    static void PlaceHand(KVR_UIElement hint, bool sized)
    {
        if (
            Game.OrNull()?.currentInGame.OrNull()?.UIElements is [_, _, var marks, ..]
            && marks.OrNull()?.TransformAt(0) is { } place
        )
            hint.ObjectAt(0)!.Position = place.Position;
        if (sized && hint.ButtonAt(0)?.Get<Rect>() is { } area)
            area.Size = new(PointerSize);
    }

    public void OnboardingInsideInventoryTab(string key, Action? onClosed) =>
        OnboardingInsideBackpack(key, () => PointAtPage(key, onClosed));

    public void OnboardingInsideInventoryTab(KVR_Item target, string key, Action? onClosed) =>
        OnboardingInsideInventoryTab(
            key,
            () => Next(WaitForOnboardingItemsToBeSpawned(target, key, onClosed))
        );

    public void OnboardingInsideInventoryTabWithInfo(
        string key,
        List<string> words,
        LocalizationData data,
        Action? onClosed
    ) => OnboardingInsideBackpackWithInfo(key, words, data, () => PointAtPage(key, onClosed));

    public void OnboardingInsideInventoryTabWithInfo(
        KVR_Item target,
        string key,
        List<string> words,
        LocalizationData data,
        Action? onClosed
    ) =>
        OnboardingInsideInventoryTabWithInfo(
            key,
            words,
            data,
            () => Next(WaitForOnboardingItemsToBeSpawned(target, key, onClosed))
        );

    void PointAtPage(string key, Action? onClosed) =>
        WaitUntilInventoryMenu(() =>
        {
            var page = InventoryMenu.Instance!.Tabs.Find(tab => tab.name == Inventory);
            Point(page?.button, key + "_Inventory", 0.5f, onClosed);
        });

    public void WaitUntilInventoryMenu(Action callback)
    {
        Next(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return Wait.Until(static () => InventoryMenu.Instance.Alive());
            callback();
        }
    }

    /// <summary>A hint that cannot be shown ends the chain.</summary>
    void Point(Button? button, string key, float delay, Action? onClosed)
    {
        if (
            !button.Alive()
            || Here.Screens is not { } screens
            || !screens.TrySpawnOnBoarding(button, key, null, onClosed, delay, onLost: EndOnboarding)
        )
            EndOnboarding();
    }

    public IEnumerator<Wait> WaitForOnboardingItemsToBeSpawned(KVR_Item target, string key, Action? onClosed)
    {
        bool isGun = target is { Category: ItemCategory.Other, OtherCategory: EquipmentManager.GunCategory };
        bool isFood = target.Category == ItemCategory.Consumable;
        yield return Wait.Until(static () => InventoryMenu.Instance.OrNull()?.equipmentMenu.Alive() == true);
        var menu = InventoryMenu.Instance!.equipmentMenu!;
        if (isGun || isFood)
            yield return Wait.Until(() =>
                !menu.Alive() || (isGun ? menu.spawnedGunItems.Count : menu.spawnedConsumableItems.Count) > 0
            );
        yield return Wait.EndOfFrame;
        var card =
            isGun ? menu.spawnedGunItems.GetValueOrDefault(target.Name).Card
            : isFood ? menu.spawnedConsumableItems.GetValueOrDefault(target.Name).Card
            : null;
        Point(
            card.OrNull()?.ButtonAt(0),
            key + "_Inventory_Item",
            1,
            () => Next(PointInDetails())
        );

        IEnumerator<Wait> PointInDetails()
        {
            // Until the tap has done its work, the window still tells about something else.
            yield return Wait.Until(() => !menu.Alive() || menu.ShownItem == target);
            Next(WaitForOnboardingItemDetailsInsideInventory(key, isFood ? UseButton : 0, onClosed));
        }
    }

    public IEnumerator<Wait> WaitForOnboardingItemDetailsInsideInventory(
        string key,
        int button,
        Action? onClosed
    )
    {
        yield return Wait.Until(static () =>
            InventoryMenu.Instance.OrNull()?.equipmentMenu.OrNull()?.equipmentDetailsUi.Alive() == true
        );
        var details = InventoryMenu.Instance!.equipmentMenu!.equipmentDetailsUi!;
        Point(details.ButtonAt(button), key + "_Inventory_Item_Use", 1, onClosed);
    }

    public IEnumerator<Wait> WaitForOnboardingItemDetailsInsideCharacter(
        string key,
        int button,
        Action? onClosed
    )
    {
        yield return Wait.Until(static () =>
            InventoryMenu.Instance.OrNull()?.characterMenu.OrNull()?.currentUI.Alive() == true
        );
        var view = InventoryMenu.Instance!.characterMenu!.currentUI!;
        Point(view.ButtonAt(button), key + "_Inventory_Item_Use", 1, onClosed);
    }
}
