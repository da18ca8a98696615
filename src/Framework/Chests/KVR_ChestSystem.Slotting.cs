namespace quillmoor.chestsytem.runtime;

/// <summary>How a new chest comes to its place. It is his from the start; only its picture travels.</summary>
public sealed partial class KVR_ChestSystem
{
    /// <summary>What a closed bar hides of a place.</summary>
    public record struct ChestSlotAndImages(int slot, List<Image> images);

    /// <summary>It flies. With nothing on it is there at once.</summary>
    public bool useInternalSlottingAnims;

    /// <summary>Somebody else shows its way, and says when it is over.</summary>
    public bool useExternalAnimForChestSlotting;

    /// <summary>Carries a <see cref="KVR_ChestSlottingAnimControl"/>.</summary>
    public AssetRef<Template> slottingAnimPrefab;
    public SceneObject? slottingAnimSpawnParent;

    /// <summary>Where the flight ends. None: at the places themselves.</summary>
    public SceneObject? slottingAnimTargetParent;
    public AnimOptions chestSlottingScaleAnimOptions = new();
    public JumpAnimOptions chestSlottingJumpAnimOptions = new();

    /// <summary>The chest's picture, where it comes from and where it goes.</summary>
    public SceneEvent<(Sprite? Chest, SceneObject? From, SceneObject? To)> StartExternalSlottingAnim = new();

    [State] public KVR_ChestSlottingAnimControl? slottingAnimControl;

    /// <summary>Waits for somebody else's animation; -1: none does.</summary>
    [State] public int cachedExternalSlottingIndex = -1;

    /// <summary>The picture of an interval chest, taken off its screen to fly into its place.</summary>
    [State] public SceneObject? CachedInfoPanelChestGameObject;

    /// <summary>
    /// Seconds after which it has landed in any case: whoever shows its way may be gone, or forget to say that it is over.
    /// </summary>
    const float LongestFlight = 10;

    KVR_UIElement? slottingScreen;
    Routine? flight;

    /// <summary>A new chest is on its way: windows that come by themselves wait for it.</summary>
    public bool IsSlotting => flight is not null;

    void ShowArrival(KVR_ChestSlot slot)
    {
        var isSeen = chestSlotsParent.Alive() && chestSlotsParent.Active && !IsSlotting;
        if (!isSeen || !useInternalSlottingAnims && !useExternalAnimForChestSlotting)
        {
            AssignChestVisualToSlot(slot);
            return;
        }
        slot.isAwaited = true;
        flight = World.Host.Run(LandInTime());
        slot.ChangeChestSprite();
        if (useExternalAnimForChestSlotting)
            cachedExternalSlottingIndex = slot.slotIndex;
        if (useInternalSlottingAnims)
            SpawnPhase2Anim(slot);
        else
            ShowOutside(slot, slot.PictureObject);
    }

    IEnumerator<Wait> LandInTime()
    {
        yield return Wait.Seconds(LongestFlight);
        if (this.Alive())
            EndSlotting();
    }

    void SpawnPhase2Anim(KVR_ChestSlot slot)
    {
        if (Here.Screens is not { } screens)
        {
            EndSlotting();
            return;
        }
        var asked = flight;
        screens.Spawn(
            slottingAnimPrefab,
            slottingAnimSpawnParent,
            screen =>
            {
                if (flight != asked)
                {
                    screens.Destroy(screen); // he has left the page meanwhile
                    return;
                }
                slottingScreen = screen;
                slottingAnimControl = screen.Object.GetInChildren<KVR_ChestSlottingAnimControl>(
                    inactive: true
                );
                if (slottingAnimControl.OrNull() is not { } control)
                {
                    EndSlotting();
                    return;
                }
                var chest = control.chest.OrNull()?.Object;
                if (CachedInfoPanelChestGameObject.OrNull() is { } flying)
                {
                    chest.OrNull()?.SetActive(false);
                    flying.SetParent(screen.Object);
                    chest = flying;
                }
                else if (control.chest.OrNull() is { } picture)
                    picture.Sprite = slot.ChestData?.chestStateSprites.FirstOrDefault();
                control.Init(
                    chestSlotScripts,
                    this,
                    slottingAnimTargetParent.OrNull() ?? chestSlotsParent,
                    ChestSlotAndImagesList,
                    () => Land(control, slot, chest)
                );
            },
            onFailed: EndSlotting
        );
    }

    /// <summary>The places stand side by side: the chest jumps into its own.</summary>
    void Land(KVR_ChestSlottingAnimControl control, KVR_ChestSlot slot, SceneObject? chest)
    {
        if (control.currentAllSlots.At(slot.slotIndex) is not { } copy)
        {
            EndSlotting(); // or windows would wait for its landing
            return;
        }
        var place = copy.PictureObject;
        if (useExternalAnimForChestSlotting)
        {
            ShowOutside(slot, place);
            return;
        }
        control.Phase2CloseAnim(null);
        DestroyIntervalInfoAfterSlotting();
        if (!chest.Alive())
        {
            AssignChestVisualToSlot(copy);
            return;
        }
        var (jump, scale) = (chestSlottingJumpAnimOptions, chestSlottingScaleAnimOptions);
        var target = place.Get<Rect>();
        Tween
            .Jump(
                chest,
                target.OrNull()?.Centre ?? place.Position,
                jump.JumpForce,
                jump.JumpTimes,
                jump.Duration
            )
            .Ease(jump.Ease)
            .Delay(jump.Delay)
            .OnComplete(() =>
                Tween
                    .Scale(chest, SizeOf(target, chest), scale.Duration)
                    .Ease(scale.Ease)
                    .Delay(scale.Delay)
                    .OnComplete(() =>
                    {
                        AssignChestVisualToSlot(copy);
                        World.Destroy(chest);
                    })
            );
    }

    /// <summary>That makes it as large as its picture will be there.</summary>
    static float SizeOf(Rect? target, SceneObject chest) =>
        target.Alive() && chest.Get<Rect>() is { Width: > 0 } own ? target.Width / own.Width : 1;

    void ShowOutside(KVR_ChestSlot slot, SceneObject? place) =>
        StartExternalSlottingAnim.Raise(
            (slot.ChestData?.chestStateSprites.FirstOrDefault(), cachedInfoPanelChestTransform, place)
        );

    public void ExternalSlottingAnimCompleted()
    {
        if (cachedExternalSlottingIndex == -1)
            return;
        DestroyIntervalInfoAfterSlotting();
        var index = cachedExternalSlottingIndex;
        cachedExternalSlottingIndex = -1;
        if (slottingAnimControl.OrNull() is { } control && control.currentAllSlots.At(index) is { } copy)
        {
            AssignChestVisualToSlot(copy);
            control.Phase2CloseAnim(null);
        }
        else
            EndSlotting();
    }

    /// <summary>It has arrived, or he has seen enough: the places show what they hold.</summary>
    public void EndSlotting()
    {
        flight?.Stop();
        flight = null;
        cachedExternalSlottingIndex = -1;
        if (CachedInfoPanelChestGameObject.OrNull() is { } flying)
            World.Destroy(flying);
        if (slottingScreen.OrNull() is { } screen)
            Here.Screens?.Destroy(screen);
        (slottingScreen, slottingAnimControl) = (null, null);
        Save(fromAnimController: true);
        CloseSlots(imageControl: true);
    }

    void ShowAwaited()
    {
        foreach (var slot in chestSlotScripts)
            if (slot.isAwaited)
                AssignChestVisualToSlot(slot);
    }
}
