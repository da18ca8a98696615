namespace quillmoor.chestsytem.runtime;

/// <summary>
/// The places in a bar that the player opens and closes. Closed, they lie on top of each other, and a small picture
/// shows the first chest.
/// </summary>
public sealed partial class KVR_ChestSystem
{
    public bool useSlotsOpenCloseAnim;

    /// <summary>Switched off while the places move.</summary>
    public CanvasLayout? slotsLayoutGroup;
    public AssetRef<Template> slotsOpenCloseUIAssignerPrefab;

    /// <summary>The delay counts once for each place before.</summary>
    public AnimOptions slotsOpenAnimOptions = new();
    public AnimOptions slotsCloseAnimOptions = new();

    /// <summary>Added to the height of the open ground.</summary>
    public float slotsOpenBGExtraLength;
    public AnimOptions slotsOpenBGAnimOptions = new();
    public AnimOptions slotsCloseBGAnimOptions = new();
    public bool useSlotsCloseBGFadeAnim = true;
    public AnimOptions slotsOpenBGFadeAnimOptions = new();
    public AnimOptions slotsCloseBGFadeAnimOptions = new();

    [State] public KVR_ChestUIAssigner? spawnedSlotsOpenCloseUIAssigner;

    [State] public SceneObject? slotsClosedTransform;

    /// <summary>Of each place when the bar is open.</summary>
    [State] public List<SceneObject> slotsOpenCloseTransforms = [];

    [State] public bool isOpen;

    /// <summary>What the closed bar hides.</summary>
    [State] public List<ChestSlotAndImages> ChestSlotAndImagesList = [];

    [State] public Grid? chestOpenCloseLayoutGroup;
    readonly List<Tween> barTweens = [];

    [LiveOrNull]
    Image? BarGround => spawnedSlotsOpenCloseUIAssigner.OrNull()?._Images.At(SlotBarParts.Images.Ground);

    void SpawnSlotBar() => Here.Screens?.Spawn(slotsOpenCloseUIAssignerPrefab, null, element =>
        {
            if (element.Get<KVR_ChestUIAssigner>() is { } bar)
                SetUpBar(bar);
        });

    void SetUpBar(KVR_ChestUIAssigner bar)
    {
        spawnedSlotsOpenCloseUIAssigner = bar;
        var place = slottingAnimTargetParent.OrNull()?.Position ?? Object.Position;
        bar.Object.SetParent(Object);
        bar.Object.Position = place;
        // The ground lies below everything, the places between it and the buttons.
        if (bar._Images.At(SlotBarParts.Images.Ground) is { } ground)
        {
            ground.Object.SetParent(Object);
            ground.Object.SiblingIndex = 0;
        }
        var index =
            chestSlotsParent.Alive() && chestSlotsParent.Parent == Object ? chestSlotsParent.SiblingIndex : 0;
        bar.Object.SiblingIndex = index + 1;
        if (bar._Objects2.At(SlotBarParts.Objects2.Beside) is { } beside)
        {
            beside.SetParent(Object);
            beside.SiblingIndex = index;
        }
        chestOpenCloseLayoutGroup = bar._Objects3.At(SlotBarParts.Objects3.Places)?.Get<Grid>();
        slotsClosedTransform = bar._Objects3.At(SlotBarParts.Objects3.Closed);
        slotsOpenCloseTransforms = bar._Transforms;
        if (chestSlotsParentScript.Alive())
        {
            chestSlotsParentScript.NodeEnabledEvent.Add(() => bar.Object.SetActive(true));
            chestSlotsParentScript.NodeDisabledEvent.Add(() => bar.Object.SetActive(false));
        }
        ShowBarAs(open: false);
        bar._Buttons.At(SlotBarParts.Buttons.Open)?.OnClick.Add(OpenSlots);
        foreach (var close in bar._Buttons2)
            close.OrNull()?.OnClick.Add(() => CloseSlots(imageControl: true));
        GatherSlots();
    }

    void ShowBarAs(bool open)
    {
        if (spawnedSlotsOpenCloseUIAssigner.OrNull() is not { } bar)
            return;
        for (var i = 0; i < bar._Objects.Count; i++)
            bar._Objects.Show(i, !open);
        for (var i = 0; i < bar._Objects2.Count; i++)
            bar._Objects2.Show(i, open);
        ChestsOpenCloseThumbnail(open);
    }

    /// <summary>The first chest, not the latest.</summary>
    void ChestsOpenCloseThumbnail(bool open)
    {
        if (
            spawnedSlotsOpenCloseUIAssigner.OrNull()?._UIAssigners.At(SlotBarParts.UIAssigners.Thumbnail)
            is not { } thumbnail
        )
            return;
        thumbnail._Objects.Show(ThumbnailParts.Objects.Whole, !open);
        if (thumbnail._Images.At(ThumbnailParts.Images.Picture) is not { } picture)
            return;
        var first = allChests.FirstOrDefault();
        picture.Enabled = first is not null;
        picture.Sprite = first?.chestStateSprites.FirstOrDefault();
    }

    /// <summary>Before the player has seen them.</summary>
    void GatherSlots()
    {
        if (slotsLayoutGroup.Alive())
            slotsLayoutGroup.Enabled = false;
        if (isOpen || !slotsClosedTransform.Alive())
            return;
        foreach (var slot in chestSlotScripts)
            slot.Object.Position = slotsClosedTransform.Position;
        HideClosedSlots();
        if (useSlotsCloseBGFadeAnim && BarGround is { } ground)
            ground.Color = ground.Color with { A = 0 };
    }

    void HideClosedSlots()
    {
        foreach (var slot in chestSlotScripts)
            HideSlot(slot);
        ChestsOpenCloseThumbnail(open: false);
    }

    /// <summary>What changes in a closed bar is seen when that opens.</summary>
    internal void KeepHidden(KVR_ChestSlot slot)
    {
        if (!isOpen && slotsClosedTransform.Alive() && !slot.forSlottingAnim)
            HideSlot(slot);
    }

    void HideSlot(KVR_ChestSlot slot)
    {
        slot.TempTimerTextControl(false);
        slot.SlotVisualControl(true); // what was hidden before must not be forgotten
        ChestSlotAndImagesList.RemoveAll(hidden => hidden.slot == slot.slotIndex);
        ChestSlotAndImagesList.Add(new(slot.slotIndex, slot.SlotVisualControl(false)));
    }

    public void OpenAndCloseButtonClicked()
    {
        if (isOpen)
            CloseSlots(imageControl: true);
        else
            OpenSlots();
    }

    public void OpenSlots()
    {
        if (!BeginMoving(open: true))
            return;
        ChestSlotAndImagesList.Clear();
        for (var i = 0; i < chestSlotScripts.Count; i++)
        {
            var slot = chestSlotScripts[i];
            slot.SlotVisualControl(true);
            if (slotsOpenCloseTransforms.At(i) is { } place)
                MoveSlot(slot, i, place, slotsOpenAnimOptions, () => slot.TempTimerTextControl(true));
        }
        var height = slotsOpenBGExtraLength;
        if (chestOpenCloseLayoutGroup.Alive())
            height +=
                (chestOpenCloseLayoutGroup.Cell.Y + chestOpenCloseLayoutGroup.Gap.Y) * chestSlotScripts.Count;
        MoveGround(height, 1, slotsOpenBGAnimOptions, slotsOpenBGFadeAnimOptions);
    }

    /// <param name="imageControl">Hides the places once they lie on top of each other.</param>
    public void CloseSlots(bool imageControl)
    {
        if (!BeginMoving(open: false) || !slotsClosedTransform.Alive())
            return;
        for (var i = 0; i < chestSlotScripts.Count; i++)
        {
            var slot = chestSlotScripts[i];
            MoveSlot(slot, i, slotsClosedTransform, slotsCloseAnimOptions, () =>
            {
                if (imageControl)
                    HideSlot(slot);
                else
                    slot.TempTimerTextControl(false);
            });
        }
        MoveGround(0, 0, slotsCloseBGAnimOptions, slotsCloseBGFadeAnimOptions);
    }

    /// <summary>The last wish counts: what is still on its way the other way stops there.</summary>
    bool BeginMoving(bool open)
    {
        if (!useSlotsOpenCloseAnim)
            return false;
        foreach (var tween in barTweens)
            tween.Kill();
        barTweens.Clear();
        isOpen = open;
        ShowBarAs(open);
        return true;
    }

    void MoveSlot(KVR_ChestSlot slot, int number, SceneObject place, AnimOptions options, Action arrived) =>
        barTweens.Add(
            Tween
                .Move(slot.Object, place.Position, options.Duration)
                .Ease(options.Ease)
                .Delay(options.Delay * number)
                .OnComplete(arrived)
        );

    void MoveGround(float height, float alpha, AnimOptions size, AnimOptions fade)
    {
        if (BarGround is not { } ground || ground.Get<Rect>() is not { } rect)
            return;
        barTweens.Add(
            Tween.Size(rect, rect.Size with { Y = height }, size.Duration).Ease(size.Ease).Delay(size.Delay)
        );
        if (useSlotsCloseBGFadeAnim)
            barTweens.Add(Tween.Alpha(ground, alpha, fade.Duration).Ease(fade.Ease).Delay(fade.Delay));
    }
}
