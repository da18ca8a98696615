using quillmoor.bridge.runtime;

namespace Duskline.Game;

/// <summary>Into which slot a gun goes, and how it compares with the one that is there.</summary>
public sealed partial class EquipmentMenu
{
    /// <summary>The rows of values come a little after the details.</summary>
    const float RowsStand = 0.2f;

    /// <summary>The green end of a row's bar: what the next upgrade adds.</summary>
    const int Gain = 1;
    const string NoFreeSlot = "No free slot for this gun.";

    /// <summary>Puts the shown gun into a slot.</summary>
    /// <param name="isTemporary">Not everybody has it: it goes behind the guns that everybody has.</param>
    public void TryEquipGun(bool isTemporary)
    {
        if (Equipment is not { } equipment || EquipmentDetailsItem is not { } gun)
            return;
        int slots = equipment.currentGunInfos.Count;
        int normal = equipment.currentGunInfos.Values.Count(info => !info.isTemporary);
        var state = equipment.IsOwn(gun) ? ItemState.Equipped : ItemState.Locked;
        if (isTemporary)
        {
            if (normal >= equipment.maxGuns)
                Refuse(NoFreeSlot, 2);
            else if (slots == equipment.maxGuns || slots == normal)
                Equip(normal);
            else
                OpenSlotPicker(state);
        }
        else if (slots < equipment.maxGuns && normal > 0 || slots == equipment.maxNormalGuns)
            Equip(0);
        else
            OpenSlotPicker(state);

        void Equip(int slot)
        {
            SetupObjects(state, state == ItemState.Locked && slots == equipment.maxGuns);
            equipment.TakeAlong(slot, gun);
            // What is only found can still be bought.
            if (state == ItemState.Locked && equipmentDetailsUi.OrNull() is { } view)
                OfferLockedGun(gun, view);
            marksChanged.Raise();
        }
    }

    void OpenSlotPicker(ItemState stateAfter)
    {
        if (Game is not { } game || Equipment is not { } equipment || EquipmentDetailsItem is not { } gun)
            return;
        Screens?.SpawnPopupWithAssetReference(
            game.selectSlotPrefab,
            null,
            picker =>
            {
                for (int i = 0; i < equipment.maxNormalGuns; i++)
                {
                    int slot = i;
                    Screens?.SpawnPopupWithAssetReference(
                        game.gunItemUIPrefab,
                        picker.TransformAt(SlotPickerParts.Transforms.Slots),
                        card =>
                        {
                            if (equipment.GetSlottedGun(slot, out var there))
                            {
                                card.SetSprite(SlotCardParts.Images.Picture, there!.Icon);
                                card.SetText(SlotCardParts.Texts.Level,
                                    (Owned?.GetItemEntry(there.Name)?.currentLevel ?? 0).ToString()
                                );
                            }
                            card.OnlyClick(SlotCardParts.Buttons.Whole, () => Choose(slot));
                        }
                    );
                }

                void Choose(int slot)
                {
                    if (picker.isClosing)
                        return;
                    equipment.TakeAlong(slot, gun);
                    if (EquipmentDetailsItem == gun)
                        SetupObjects(stateAfter, false);
                    marksChanged.Raise();
                    picker.Close();
                }
            },
            asker: equipmentDetailsUi.OrNull()?.Object
        );
    }

    // Comparison.

    void ApplyDiffWithEquipped(bool reset, bool forceDisableDiff)
    {
        if (statsDoOnce)
        {
            Compare(reset, forceDisableDiff);
            return;
        }
        statsDoOnce = true;
        Tween.Call(RowsStand, () => Compare(reset, forceDisableDiff)).RealTime().Link(this);
    }

    void Compare(bool reset, bool forceDisableDiff)
    {
        if (reset)
            HideDifferences(forceDisableDiff);
        else
            ShowDifferences(forceDisableDiff);
    }

    /// <summary>Then each row says what the next upgrade brings.</summary>
    static void HideDifferences(bool forceDisableDiff)
    {
        foreach (var row in statUis.Values)
            if (row.Alive())
            {
                row.TextAt(StatRowParts.Texts.Difference)?.Object.SetActive(false);
                row.TextAt(StatRowParts.Texts.More)?.Object.SetActive(!forceDisableDiff);
                row.SliderAt(Gain)?.Object.SetActive(true);
            }
    }

    void ShowDifferences(bool forceDisableDiff)
    {
        if (EquipmentDetailsItem is not { } gun || Rival(gun) is not { } rival)
            return;
        var mine = EntryOf(gun).statCurrentValues;
        var its = EntryOf(rival).statCurrentValues;
        foreach (var (stat, row) in statUis)
        {
            if (!row.Alive() || DifferenceText(row) is not { } text)
                continue;
            row.TextAt(StatRowParts.Texts.More)?.Object.SetActive(false);
            row.SliderAt(Gain)?.Object.SetActive(false);
            var (from, to) = (its.GetValueOrDefault(stat), mine.GetValueOrDefault(stat));
            var difference = StatText.Change(stat, from, to, KVR_Utility.NumericFormat.FixedPoint, 1);
            text.Object.SetActive(difference != "" && !forceDisableDiff);
            text.Enabled = true;
            text.Text = $"<color={(to > from ? "green" : "red")}>{difference}</color>";
        }
    }

    /// <summary>The gun that it would replace.</summary>
    static GunItem? Rival(GunItem gun)
    {
        if (Equipment is not { } equipment)
            return null;
        if (!gun.unlockedByDefault)
            foreach (var info in equipment.currentGunInfos.Values)
                if (info.isTemporary)
                    return info.GunItem;
        equipment.GetSlottedGun(0, out var first);
        return first;
    }

    [LiveOrNull]
    static Text? DifferenceText(KVR_UIElement row)
    {
        if (row.TextAt(StatRowParts.Texts.Difference) is { } text)
            return text;
        if (row.TextAt(StatRowParts.Texts.More) is not { } gain)
            return null;
        var copy = World.Clone(gain.Object, gain.Object.Parent).Get<Text>();
        if (copy.Alive())
            row.texts.Add(copy);
        return copy;
    }
}
