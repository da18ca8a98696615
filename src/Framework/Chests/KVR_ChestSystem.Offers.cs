using Duskline.Framework;

namespace quillmoor.chestsytem.runtime;

/// <summary>
/// What a video brings: a chest at once, one more place, all chests of a selection, or twice as much. The offer
/// shows what is inside; its button is there only while there is a video. Only the last offer counts.
/// </summary>
public sealed partial class KVR_ChestSystem
{
    const int NoOffer = -2;
    const float StuckNoticeSeconds = 3;

    /// <summary>Seconds; often enough that the window doesn't outlive its chest's clock.</summary>
    const float OfferLooksEvery = 0.25f;

    public enum CachedRvType
    {
        Chest = 0,
        TemporarySlot = 1,
        SelectionChest = 2,
        MultiplyRewards = 3,
    }

    public AssetRef<Template> RVOfferScreenPrefab;
    public SceneObject? RVOfferScreenParent;

    /// <summary>One thing in a chest.</summary>
    public AssetRef<Template> ChestContentPrefab;

    /// <summary>Says what is offered.</summary>
    public SceneEvent<string> RVSuggestEvent = new();
    public SceneEvent OpenChestRVOfferEvent = new();
    public SceneEvent UnlockSlotRVOfferEvent = new();
    public SceneEvent OpenAllRVOfferEvent = new();
    public SceneEvent OpenAllSuccesfulEvent = new();

    [State] public SceneObject? SpawndeRVOfferScreen;

    /// <summary>A chest that lies in no place opens from its picture.</summary>
    [State] public KVR_ChestUIAssigner? SpawndeRVOfferScreenUIAssigner;

    [State] public KVR_ChestData? CachedRVChestData;

    /// <summary>Of whoever offers the chest.</summary>
    [State] public Action? chestRVOnSuccess;

    /// <summary>Not their numbers: an earlier place may go while the video runs.</summary>
    KVR_ChestSlot? offeredSlot,
        offeredTemporarySlot;
    readonly List<(KVR_ChestSlot Slot, KVR_ChestData Chest)> offeredSelection = [];

    [State] public Routine? intervalRVOpenScreenCountdownCoroutine;

    /// <summary>-1: no place is offered.</summary>
    public int cachedRVTemporarySlotIndex => offeredTemporarySlot.OrNull()?.slotIndex ?? -1;

    /// <summary>All that one video would open, and where they lie.</summary>
    public List<KVR_ChestData> cachedRVSelectionChests => offeredSelection.ConvertAll(one => one.Chest);

    /// <inheritdoc cref="cachedRVSelectionChests"/>
    public List<int> cachedRVSelectionChestIndex => offeredSelection.ConvertAll(one => one.Slot.slotIndex);

    /// <summary>Where the offered chest lay; -1: in no place; -2: none is offered.</summary>
    [State] public int CachedRVChestSlotIndex = NoOffer;

    // ---- Offering

    /// <param name="ChestData">The chest.</param>
    /// <param name="slotIndex">Where it lies; -1: in no place.</param>
    /// <param name="onSuccess">Also done after the video.</param>
    /// <param name="useRVOfferScreen">Off: somebody else shows the offer.</param>
    public void OfferChestOpenRV(
        KVR_ChestData ChestData,
        int slotIndex,
        Action? onSuccess,
        bool useRVOfferScreen
    )
    {
        (CachedRVChestData, CachedRVChestSlotIndex, chestRVOnSuccess) = (ChestData, slotIndex, onSuccess);
        offeredSlot = chestSlotScripts.ElementAtOrDefault(slotIndex);
        RVSuggestEvent.Raise("OpenChestSuggested");
        OpenChestRVOfferEvent.Raise();
        var ready = ChestData.chestStateSprites.ElementAtOrDefault(2);
        SpawnRVOfferScreen(CachedRvType.Chest, ready, ChestData.Contents, useRVOfferScreen);
    }

    public void OfferTemporarySlotRV(int index)
    {
        offeredTemporarySlot = chestSlotScripts[index];
        SpawnRVOfferScreen(
            CachedRvType.TemporarySlot,
            offeredTemporarySlot.activeTemporarySlotSprite,
            [],
            spawnUI: true
        );
        RVSuggestEvent.Raise("UnlockSlotSuggested");
        UnlockSlotRVOfferEvent.Raise();
    }

    /// <summary>All chests that lie there, with what is in them added up.</summary>
    public void SelectionChestOfferOpenAllRV()
    {
        offeredSelection.Clear();
        var all = new List<Content>();
        foreach (var slot in chestSlotScripts)
        {
            if (slot.ChestData is not { } chest)
                continue;
            offeredSelection.Add((slot, chest));
            foreach (var content in chest.Contents)
                if (all.Find(known => known.Name == content.Name) is { } known)
                    known.Amount += content.Amount;
                else
                    all.Add(new(content.Item, content.Amount, content.InventoryName));
        }
        if (offeredSelection.Count == 0)
            return;
        var showcase = offeredSelection[World.Random.Range(0, offeredSelection.Count)].Chest;
        var ready = showcase.chestStateSprites.ElementAtOrDefault(2);
        SpawnRVOfferScreen(CachedRvType.SelectionChest, ready, all, spawnUI: true);
        RVSuggestEvent.Raise("OpenAllSuggested");
        OpenAllRVOfferEvent.Raise();
    }

    void SpawnRVOfferScreen(CachedRvType type, Sprite? picture, List<Content> contents, bool spawnUI)
    {
        cachedRVSuccesful = type switch
        {
            CachedRvType.Chest => OpenOffered,
            CachedRvType.TemporarySlot => UnlockOffered,
            CachedRvType.SelectionChest => OpenAllOffered,
            _ => MultiplyRewards,
        };
        if (!spawnUI || !RVOfferScreenPrefab.IsSet)
            return;
        DestroyOfferScreen();
        var chest = type == CachedRvType.Chest ? CachedRVChestData : null;
        Here.Screens?.Spawn(
            RVOfferScreenPrefab,
            RVOfferScreenParent,
            screen => ShowOffer(screen, picture, contents, chest),
            // The offer stands: it can be asked for again.
            onFailed: () => Here.Screens?.SpawnDefaultTextbox("KVR_CS_Stuck", StuckNoticeSeconds)
        );
    }

    void ShowOffer(KVR_UIElement screen, Sprite? picture, List<Content> contents, KVR_ChestData? chest)
    {
        SpawndeRVOfferScreen = screen.Object;
        var parts = SpawndeRVOfferScreenUIAssigner = screen.Object.GetOrAdd<KVR_ChestUIAssigner>();
        screen.Get<KVR_ChestSystemAdIntegration>()?.Initialize(this);
        if (picture is not null && parts._Images.At(OfferParts.Images.Picture) is { } image)
            image.Sprite = picture;
        parts._Buttons.At(OfferParts.Buttons.Close)?.OnClick.Add(DestroyOfferScreen);
        parts._Objects.Show(OfferParts.Objects.Chest, contents.Count > 0);
        foreach (var content in contents)
            CreateChestContentUI(
                content,
                content.DropChance,
                parts._Transforms.At(OfferParts.Transforms.Things)
            );
        if (chest is null)
        {
            if (contents.Count == 0)
                ShowStay(parts._Objects.At(OfferParts.Objects.Claim), parts._Texts.At(OfferParts.Texts.Claim));
            return;
        }
        Describe(
            chest,
            parts._Texts.At(OfferParts.Texts.Title),
            parts._Texts.At(OfferParts.Texts.Rarity),
            parts._Colors
        );
        if (offeredSlot.Alive())
        {
            parts._Objects.Show(OfferParts.Objects.Countdown, chest.intervalNeededToOpen > 0);
            intervalRVOpenScreenCountdownCoroutine = Run(ShowCountdown(parts, offeredSlot, chest));
        }
        if (contentDropRates && chest.IsRolled)
            ShowClaimAmount(
                parts._Objects.At(OfferParts.Objects.Claim),
                parts._Texts.At(OfferParts.Texts.Claim),
                chest
            );
    }

    /// <summary>Once the chest is ready, or gone, there is nothing left to shorten: the offer closes.</summary>
    IEnumerator<Wait> ShowCountdown(KVR_ChestUIAssigner parts, KVR_ChestSlot slot, KVR_ChestData chest)
    {
        var offered = slot.chestState;
        while (parts.Alive())
        {
            if (!slot.Alive() || slot.ChestData != chest || slot.chestState != offered)
            {
                DestroyOfferScreen();
                yield break;
            }
            if (parts._Texts.At(OfferParts.Texts.Countdown) is { } text)
                text.Text = slot.TimeLeft;
            yield return Wait.RealSeconds(OfferLooksEvery);
        }
    }

    /// <summary>Only some of what is in it comes out.</summary>
    void ShowClaimAmount(SceneObject? group, Text? text, KVR_ChestData chest)
    {
        group.OrNull()?.SetActive(true);
        if (!text.Alive())
            return;
        var count = NumberText.Of(chest.contentOpenAmount);
        text.Text = Localize("ClaimAmo\u0131nt", text, $"Claim Now And Get {count} Of These Rewards", count);
    }

    /// <summary>How long a place stays that he earns.</summary>
    void ShowStay(SceneObject? group, Text? text)
    {
        group.OrNull()?.SetActive(true);
        if (!text.Alive())
            return;
        var minutes = NumberText.Of(temporarySlotTimerInMinutes);
        text.Text = Localize("PlaceStays", text, $"For {minutes} minutes", minutes);
    }

    internal void CreateChestContentUI(Content content, int dropChance, SceneObject? parent) =>
        Here.Screens?.Spawn(ChestContentPrefab, parent, tile =>
        {
            if (tile.Get<KVR_ChestContentUI>() is not { } view)
                return;
            view.SetContent(content.Name, content.Amount, content.Sprite);
            if (contentDropRates)
                view.SetDropChance(dropChance, "Percentage");
        });

    void DestroyOfferScreen()
    {
        intervalRVOpenScreenCountdownCoroutine?.Stop();
        if (SpawndeRVOfferScreen.OrNull()?.Get<KVR_UIElement>() is { } screen)
            Here.Screens?.Destroy(screen);
        SpawndeRVOfferScreen = null;
    }

    // ---- After the video

    /// <summary>The player has watched the video that was offered last.</summary>
    public void RVSuccesful() => cachedRVSuccesful.Raise();

    void OpenOffered()
    {
        if (CachedRVChestData is { } chest)
        {
            var (index, slot, then) = (CachedRVChestSlotIndex, offeredSlot, chestRVOnSuccess);
            ForgetOffer();
            PlayerPrefsKVR.Together(() =>
            {
                if (index < 0)
                    OpenOwned(
                        chest,
                        SpawndeRVOfferScreenUIAssigner.OrNull()?._Images.At(OfferParts.Images.Picture)?.Object
                    );
                else if (slot.Alive() && slot.ChestData == chest) // else it has been opened meanwhile
                    slot.OpenChest(chest);
                then?.Invoke();
            });
        }
        DestroyOfferScreen();
    }

    void ForgetOffer()
    {
        (CachedRVChestData, CachedRVChestSlotIndex, offeredSlot) = (null, NoOffer, null);
        chestRVOnSuccess = cachedRVSuccesful = null;
    }

    void UnlockOffered()
    {
        DestroyOfferScreen();
        cachedRVSuccesful = null;
        if (offeredTemporarySlot.OrNull() is not { } slot)
            return;
        offeredTemporarySlot = null;
        InitTemporarySlot(slot);
        Save(false);
        CreateTemporarySlot();
    }

    void OpenAllOffered()
    {
        DestroyOfferScreen();
        cachedRVSuccesful = null;
        selectionChestsSpawned = false;
        foreach (var (slot, chest) in offeredSelection.ToArray())
        {
            currentSelectAmount = 0; // or the limit would keep the last ones shut
            if (slot.Alive() && slot.ChestData == chest)
                slot.ReadyToOpenChestClicked(chest);
        }
        currentSelectAmount = 0;
        offeredSelection.Clear();
        OpenAllSuccesfulEvent.Raise();
    }
}
