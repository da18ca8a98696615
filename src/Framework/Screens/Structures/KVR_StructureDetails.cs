using System.Globalization;
using Duskline.Framework;
using static quillmoor.uimanager.runtime.StructureParts;

namespace quillmoor.uimanager.runtime;

/// <summary>One open view of a building: what it is, what it can do, and what its next level needs.</summary>
sealed partial class KVR_StructureDetails(
    KVR_StructureUIController controller,
    KVR_UIElement view,
    ItemEntry entry,
    KVR_ItemChangeCallbackHandler handler
)
{
    const float NoticeSeconds = 1;

    /// <summary>A second press right after an upgrade is a slip of the finger.</summary>
    const double BetweenUpgrades = 0.3;

    readonly KVR_StructureUIController controller = controller;
    readonly KVR_UIElement view = view;
    readonly ItemEntry entry = entry;
    readonly KVR_ItemChangeCallbackHandler handler = handler;
    readonly KVR_Inventory inventory = controller.inventoryManager!.inventory!;

    /// <summary>Done after each upgrade.</summary>
    readonly List<Action> refreshes = [];
    LevelUpUIData? levelUp;
    double nextUpgrade = double.NegativeInfinity;

    KVR_StructureItem Structure => entry.structureItem!;
    string Name => Structure.Name;

    /// <summary>None: it stays as it is.</summary>
    KVR_StructureLevelUpData? Levels => entry.canLevelUp ? Structure.levelUpData : null;

    public void Fill()
    {
        view.PreCloseAction.Add(Closing);
        view.Gone += LetGo;
        controller.Localize(Name, view.TextAt(Texts.Name), Name);
        controller.Localize(Name + "_Description", view.TextAt(Texts.Words), Structure.Description);
        view.SetText(Texts.Type, Structure.structureType);
        view.SetSprite(Images.Picture, Structure.Icon);
        ShowLevel();
        refreshes.Add(ShowLevel);
        foreach (var (stat, values) in Structure.Stats)
            SpawnValue(stat, values);
        view.Show(Objects.Resource, Levels is not null && entry.needsResourceItems);
        if (Levels is null)
        {
            view.Show(Objects.BuildIt, false);
            view.Show(Objects.Wait, false);
            return;
        }
        inventory.OnItemUpgraded += Upgraded;
        AddNeeds();
        if (entry.needsResourceItems)
        {
            view.SetSprite(Images.ResourcePicture, entry.ResourceToBring!.Icon);
            ShowBrought();
            view.OnlyClick(Buttons.Bring, Bring);
        }
        SetupButtons();
    }

    void Closing()
    {
        controller.onStructureDetailsUiClosedAction.Raise();
        LetGo();
    }

    void LetGo()
    {
        inventory.OnItemUpgraded -= Upgraded;
        inventory.ResourceItemChangedEvent -= ResourceChanged;
        refreshes.Clear();
        handler.Release();
    }

    void ShowLevel() => view.SetText(Texts.Level, NumberText.Of(entry.currentLevel));

    void SpawnValue(string stat, KVR_StatItem.Values values) =>
        Here.Screens?.SpawnPopupWithAssetReference(
            controller.structureStatUi,
            view.TransformAt(Transforms.Values),
            row =>
            {
                row.SetText(
                    StructureValueParts.Texts.Name,
                    KVR_ItemDatabaseConfig.Localize(stat, row.TextAt(StructureValueParts.Texts.Name), stat)
                );
                row.SetSprite(StructureValueParts.Images.Icon, values.GetStatSprite(stat));
                Show();
                refreshes.Add(Show);

                void Show() =>
                    row.SetText(
                        StructureValueParts.Texts.Value,
                        entry
                            .statCurrentValues.GetValueOrDefault(stat, values.StartingValue)
                            .ToString("F1", CultureInfo.CurrentCulture)
                    );
            }
        );

    // The buttons.

    void SetupButtons()
    {
        levelUp = inventory.levelUpService.SetupUpgrade(entry);
        controller.SetupLevelUpUI(levelUp);
        handler.hasEnoughCount = needs.Count(need => need.IsMet);
        handler.hasEnoughOfAllCurrencies = handler.hasEnoughCount >= needs.Count;
        view.Show(Objects.BuildIt, handler.hasEnoughOfAllCurrencies);
        view.Show(Objects.Wait, !handler.hasEnoughOfAllCurrencies);
        view.OnlyClick(Buttons.Build, levelUp.validLevelUp ? Build : null);
        view.OnlyClick(
            Buttons.Blocked,
            levelUp.validLevelUp ? null
                : levelUp.maxLevel ? () => Refuse("ID_MaxLevel", "Item is Max Level")
                : handler.hasEnoughOfAllCurrencies ? null
                : () => Refuse("ID_NotEnoughCurrency", "Not Enough Currency")
        );
    }

    void Build()
    {
        // What he held when the button was laid out may have gone since.
        SetupButtons();
        if (levelUp is { validLevelUp: true } && view.Clock.UnscaledNow >= nextUpgrade)
            levelUp.upgradeButtonClickedAction(view.ButtonAt(Buttons.Build)?.Object);
    }

    void Refuse(string key, string text)
    {
        Here.Screens?.SpawnDefaultTextbox(key, NoticeSeconds, localizationData: new(key, defaultValue: text));
        controller.inventoryManager.OrNull()?.LevelUpFailedEvent.Raise();
    }

    void Bring()
    {
        var (resource, needed) = inventory.levelUpService.FindResourceItemRequirment(entry);
        if (resource is not null && entry.currentResourceItem.Amount < needed)
            inventory.AddToItemResource(Name, resource, 1, view.ButtonAt(Buttons.Bring)?.Object);
    }

    void ShowBrought()
    {
        var brought = entry.currentResourceItem;
        var label = view.TextAt(Texts.Brings);
        view.SetText(
            Texts.Brings,
            brought.Name is { } name ? inventory.Config.LocalizeItemName(name, label) : ""
        );
        var needed = inventory.levelUpService.FindResourceItemRequirment(entry).Amount;
        view.SetText(Texts.Brought, $"{NumberText.Of(brought.Amount)}/{NumberText.Of(needed)}");
    }

    // After an upgrade.

    void Upgraded(string name, int _)
    {
        if (name != Name)
            return;
        nextUpgrade = view.Clock.UnscaledNow + BetweenUpgrades;
        CheckWatched();
        SetupButtons();
        Refresh();
    }

    void Refresh()
    {
        // What comes or goes now changes the list.
        foreach (var refresh in refreshes.ToArray())
            refresh();
    }

    /// <summary>Once for each need that has a row.</summary>
    void Succeeded() => controller.inventoryManager.OrNull()?.LevelUpSuccesfulEvent.Raise();
}
