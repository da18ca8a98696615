using System.Reflection;
using Duskline.Engine;
using quillmoor.dailyquest.runtime;
using quillmoor.chestsytem.runtime;
using quillmoor.loginmanager.runtime;
using quillmoor.piggybank.runtime;
using quillmoor.support.runtime;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests;

/// <summary>Code knows the parts of a template by number: the names of the numbers are those of the parts.</summary>
public class TemplatePartsTests
{
    static readonly Dictionary<Type, string[]> templates = new()
    {
        [typeof(AccountLineParts)] = ["ui/account/line"],
        [typeof(AccountNoticeParts)] = ["ui/account/question", "ui/account/notice", "ui/account/busy"],
        [typeof(AccountParts)] = ["ui/Account-Popup"],
        [typeof(AccountRowParts)] = ["ui/account/row"],
        [typeof(CardParts)] = ["ui/inventory/card"],
        [typeof(ChestPopupParts)] = ["ui/chest_popup"],
        [typeof(CounterParts)] = ["ui/currency/money", "ui/currency/tags", "ui/currency/keys"],
        [typeof(DangerParts)] = ["ui/danger"],
        [typeof(DetailsParts)] = ["ui/inventory/details"],
        [typeof(FlyingFindParts)] = ["ui/flying_find"],
        [typeof(GameParts)] = ["ui/support/game"],
        [typeof(GunChangeParts)] = ["ui/fight/gun_change"],
        [typeof(GunParts)] = ["ui/fight/gun"],
        [typeof(HudParts)] = ["ui/hud"],
        [typeof(ItemDetailsParts)] = ["ui/inventory/details", "ui/inventory/character", "ui/inventory/item_details"],
        [typeof(LearnedParts)] = ["ui/inventory/learned"],
        [typeof(LearnedRowParts)] = ["ui/inventory/learned_row"],
        [typeof(LockedButtonParts)] = ["ui/orders/locked_button"],
        [typeof(NoteParts)] = ["ui/inventory/note"],
        [typeof(NoteTitleParts)] = ["ui/inventory/note_title"],
        [typeof(MultiplierParts)] = ["ui/orders/double"],
        [typeof(PiggyBankOfferParts)] = ["ui/PiggyBankOfferPopup"],
        [typeof(PriceParts)] = ["ui/inventory/price"],
        [typeof(PrizeParts)] = ["ui/orders/prize"],
        [typeof(QuestDoneParts)] = ["ui/orders/done"],
        [typeof(QuestEntryParts)] = ["ui/orders/row"],
        [typeof(QuestWindowParts)] = ["ui/orders/list", "ui/orders/window"],
        [typeof(QuestWindowParts)] = ["ui/orders/list"],
        [typeof(RewardTileParts)] = ["ui/windows/reward_tile"],
        [typeof(SlotCardParts)] = ["ui/inventory/slot_card"],
        [typeof(SlotPickerParts)] = ["ui/inventory/slot_picker"],
        [typeof(SoldierParts)] = ["ui/inventory/character"],
        [typeof(StatRowParts)] = ["ui/inventory/stat_row"],
        [typeof(StoresHeadingParts)] = ["ui/inventory/stores_heading"],
        [typeof(StoresParts)] = ["ui/inventory/stores"],
        [typeof(StoresTileParts)] = ["ui/inventory/stores_tile"],
        [typeof(StructureNeedParts)] = ["ui/structures/need"],
        [typeof(StructureParts)] = ["ui/structures/view"],
        [typeof(StructureValueParts)] = ["ui/structures/value"],
        [typeof(ThrowableParts)] = ["ui/fight/throwable"],
        [typeof(ChoiceParts)] = ["ui/chests/choice"],
        [typeof(IntervalParts)] = ["ui/chests/interval_step"],
        [typeof(LastChanceParts)] = [],
        [typeof(OfferParts)] = ["ui/chests/offer"],
        [typeof(OpeningParts)] = ["ui/chests/opening"],
        [typeof(PipParts)] = [],
        [typeof(SelectionParts)] = ["ui/chests/choose"],
        [typeof(SlotBarParts)] = [],
        [typeof(ThumbnailParts)] = [],
    };

    /// <summary>Nothing in this game has a rarity: its details use that place for the button "Equip".</summary>
    const string UsedOtherwise = nameof(ItemDetailsParts.Objects.RarityGroup);

    [Fact]
    public void Numbers_of_parts_are_named_as_the_templates_name_them()
    {
        using var game = new TestHost();
        var faults = new List<string>();
        foreach (var assembly in new[] { typeof(KVR_UIElement).Assembly, typeof(GameManager).Assembly })
        foreach (var type in assembly.GetTypes())
            if (IsListOfParts(type) && !templates.ContainsKey(type))
                faults.Add($"{type.Name} is not in this test: of which template are the parts?");
        foreach (var (type, keys) in templates)
        foreach (var key in keys)
            Compare(type, key, Assets.Load<Template>(key)!.Instantiate(), faults);
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    static bool IsListOfParts(Type type) =>
        type is { IsAbstract: true, IsSealed: true, IsNested: false }
        && type.Name.EndsWith("Parts")
        && type.GetNestedTypes().Any(kind => kind.Name is "Texts" or "Images" or "Buttons" or "Transforms");

    static void Compare(Type type, string key, SceneObject root, List<string> faults)
    {
        foreach (var kind in type.GetNestedTypes())
        foreach (var number in kind.GetFields(BindingFlags.Public | BindingFlags.Static))
        {
            int index = (int)number.GetRawConstantValue()!;
            var part = root.Get<DailyQuestUiAssigner>() is { } quest
                ? PartAt(quest, kind.Name, index)
                : PartAt(root.Get<KVR_UIElement>()!, kind.Name, index);
            if (!part.Alive() || part == root || number.Name == UsedOtherwise)
                continue;
            var path = PathOf(part, root);
            if (!Fits(number.Name, path))
                faults.Add(
                    $"{type.Name}.{kind.Name}.{number.Name} = {index}: {key} has '{string.Join('/', path)}' there"
                );
        }
    }

    [LiveOrNull]
    static SceneObject? PartAt(KVR_UIElement ui, string kind, int index) =>
        ui.Get<KVR_ChestUIAssigner>() is { } chest ? ChestPartAt(chest, kind, index)
        : kind switch
        {
            "Texts" => ui.TextAt(index)?.Object,
            "Images" => ui.ImageAt(index)?.Object,
            "Buttons" => ui.ButtonAt(index)?.Object,
            "Objects" => ui.ObjectAt(index),
            "Transforms" => ui.TransformAt(index),
            "Sliders" => ui.SliderAt(index)?.Object,
            _ => throw new ArgumentException($"No list of parts is called '{kind}'"),
        };

    [LiveOrNull]
    static SceneObject? PartAt(DailyQuestUiAssigner quest, string kind, int index) =>
        kind switch
        {
            "Texts" => quest._Texts.ElementAtOrDefault(index).OrNull()?.Object,
            "Images" => quest._Images.ElementAtOrDefault(index).OrNull()?.Object,
            "Buttons" => quest._Buttons.ElementAtOrDefault(index).OrNull()?.Object,
            "Objects" => quest._Objects.ElementAtOrDefault(index).OrNull(),
            "Transforms" => quest._Transforms.ElementAtOrDefault(index).OrNull(),
            "Sliders" => quest._Sliders.ElementAtOrDefault(index).OrNull()?.Object,
            _ => throw new ArgumentException($"No list of parts is called '{kind}'"),
        };
    /// <summary>Chest screens have lists of their own.</summary>
    [LiveOrNull]
    static SceneObject? ChestPartAt(KVR_ChestUIAssigner chest, string kind, int index)
    {
        var list = (System.Collections.IList)typeof(KVR_ChestUIAssigner).GetField("_" + kind)!.GetValue(chest)!;
        var part = index < list.Count ? list[index] : null;
        return part as SceneObject ?? (part as Component).OrNull()?.Object;
    }

    static List<string> PathOf(SceneObject part, SceneObject root)
    {
        var path = new List<string>();
        for (var at = part; at.Alive() && at != root; at = at.Parent)
            path.Insert(0, at.Name.Replace(" ", ""));
        return path;
    }

    /// <summary>"HeldPicture" fits Held/Face/Picture: some of its names in order, the last one among them.</summary>
    static bool Fits(string name, List<string> path)
    {
        if (path.Count == 0 || !name.EndsWith(path[^1], StringComparison.OrdinalIgnoreCase))
            return false;
        var rest = name[..^path[^1].Length];
        for (int i = path.Count - 2; i >= 0 && rest != ""; i--)
            if (rest.EndsWith(path[i], StringComparison.OrdinalIgnoreCase))
                rest = rest[..^path[i].Length];
        return rest == "";
    }
}
