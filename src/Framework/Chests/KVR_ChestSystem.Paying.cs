using Duskline.Framework;

namespace quillmoor.chestsytem.runtime;

/// <summary>
/// Puts rewards into the inventories, each once. What has left its chest is noted until it lies in an
/// inventory: it survives a crash, and waits while there is no room for it.
/// </summary>
public sealed partial class KVR_ChestSystem
{
    sealed class Owed
    {
        public List<OwedItem> items = [];
    }

    sealed class OwedItem
    {
        public string name = "";
        public int amount;
        public string inventory = "";
    }

    // The advert fades first.
    const float SeesMoreAfter = 0.3f;
    const float SeesMoreSeconds = 1.6f;

    /// <summary>For a watched video.</summary>
    public int RVMultiplyRewardsAmount = 2;

    /// <summary>Name, amount and inventory of each thing that was really added.</summary>
    public event Action<List<(string Name, int Amount, string Inventory)>>? onItemsAddedToInventory;

    /// <summary>What the lid shows: drawn, but not in the player's hands yet.</summary>
    List<Content>? setAside;
    readonly List<Content> owed = [];

    /// <summary>What is no item now. It may be one again: a file of content can be broken for one start.</summary>
    readonly List<OwedItem> unknown = [];
    Action? collect;

    /// <summary>A video would multiply them.</summary>
    [State]
    public List<Content>? cachedChestContent;

    /// <summary>The button that takes them without one.</summary>
    [State]
    public SceneObject? cachedRewardsTransform;

    /// <summary>What the next video brings.</summary>
    [State]
    public Action? cachedRVSuccesful;
    KVR_Inventory? watched;
    bool paying;

    string OwedKey => SystemName + " Chest Rewards";

    List<Content> SetAside(KVR_ChestData chest)
    {
        if (setAside is not null)
            return setAside;
        setAside = Draw(chest);
        owed.AddRange(Sure(chest, setAside));
        PlayerPrefsKVR.Together(() =>
        {
            SaveOwed();
            ForgetUnopened();
        });
        return setAside;
    }

    /// <summary>
    /// Its things, and what others note of an opened chest, reach the disk together: a road would else have the same
    /// chest again.
    /// </summary>
    List<Content> NoteOpened(KVR_ChestData chest)
    {
        List<Content> contents = [];
        PlayerPrefsKVR.Together(() =>
        {
            contents = SetAside(chest);
            MultipleClicksChestOpenedEvent.Raise();
        });
        return contents;
    }

    /// <summary>Until he has chosen, the first ones are his.</summary>
    IEnumerable<Content> Sure(KVR_ChestData chest, List<Content> drawn) =>
        drawn.Take(chooseRewards && chest.contentOpenAmount > 0 ? chest.contentOpenAmount : drawn.Count);

    /// <summary>The player takes what has come out. However often he presses, he gets it once.</summary>
    void Collect()
    {
        var take = collect;
        (collect, cachedChestContent, cachedRewardsTransform) = (null, null, null);
        take.Raise();
    }

    void OfferDouble(KVR_ChestUIAssigner screen, List<Content> contents)
    {
        screen.Get<KVR_ChestSystemAdIntegration>()?.Initialize(this);
        cachedChestContent = contents;
        cachedRewardsTransform = screen._Buttons.At(OpeningParts.Buttons.Take)?.Object;
        cachedRVSuccesful = MultiplyRewards;
    }

    void MultiplyRewards()
    {
        if (cachedChestContent is not { } contents || !cachedRewardsTransform.Alive())
            return;
        foreach (var content in contents)
            content.Amount = (int)Math.Min((long)content.Amount * RVMultiplyRewardsAmount, int.MaxValue);
        SaveOwed();
        if (spawnedChestOpeningAnim.OrNull() is { } screen)
        {
            ShowMore(screen, contents);
            Run(CloseSoon(screen));
        }
        Collect();
    }

    /// <summary>Each card counts what the video has made of it.</summary>
    void ShowMore(KVR_ChestUIAssigner screen, List<Content> contents)
    {
        screen._Objects.Show(OpeningParts.Objects.Double, false);
        foreach (var content in contents)
            if (tiles.GetValueOrDefault(content).OrNull() is { } tile)
            {
                tile.Get<KVR_ChestContentUI>()?.SetContent(content.Name, content.Amount, content.Sprite);
                Tween.PunchScale(tile, new(0.25f), rewardsAnimScaleAnimOptions.Duration, 10, 1).Delay(SeesMoreAfter);
            }
    }

    static IEnumerator<Wait> CloseSoon(KVR_ChestUIAssigner screen)
    {
        yield return Wait.RealSeconds(SeesMoreSeconds);
        screen.OrNull()?.Get<KVR_UIElement>()?.Close();
    }

    void GiveItemsToInventories(List<Content> contents)
    {
        var added = new List<(string Name, int Amount, string Inventory)>();
        var left = new List<(string Name, int Amount)>();
        Pay(() =>
        {
            foreach (var content in contents)
            {
                var fits = Add(content);
                if (fits > 0)
                    added.Add((content.Name, fits, content.InventoryName));
                content.Amount -= fits;
                owed.Remove(content);
                if (content.Amount <= 0)
                    continue;
                owed.Add(content);
                left.Add((content.Name, content.Amount));
            }
        });
        if (left.Count > 0)
            ChestWords.Tell("NoRoom", left);
        onItemsAddedToInventory.Raise(added);
    }

    /// <summary>What he gets and the note that he still has to get it change in one write.</summary>
    void Pay(Action add)
    {
        paying = true;
        try
        {
            // The chest shows its things itself.
            KVR_RewardsScreenUIManager.WithoutScreen(() =>
                PlayerPrefsKVR.Together(() =>
                {
                    add();
                    SaveOwed();
                })
            );
        }
        finally
        {
            paying = false;
        }
    }

    /// <summary>Says how many found room.</summary>
    int Add(Content content)
    {
        if (string.IsNullOrEmpty(content.InventoryName))
            content.InventoryName = chestsManager?.GetInventoryName(content.Name) ?? "";
        if (Here.Items?.Inventory(content.InventoryName) is not { } inventory)
        {
            Log.Error("Inventory not found for item: " + content.Name, this);
            return 0;
        }
        var fits = 0;
        inventory.ItemAdded += Count;
        inventory.AddItem(content.Name, content.Amount, tiles.GetValueOrDefault(content).OrNull());
        inventory.ItemAdded -= Count;
        return fits;

        // A rare copy comes under a name of its own; what somebody adds in answer to it is not from the chest.
        void Count(string name, int quantity)
        {
            if (inventory.Config.GetItemNameFromUniqueName(name) == content.Name)
                fits += quantity;
        }
    }

    // ---- What waits

    void SaveOwed()
    {
        if (owed.Count + unknown.Count == 0)
        {
            PlayerPrefsKVR.DeleteKey(OwedKey);
            return;
        }
        var record = new Owed { items = [.. unknown] };
        foreach (var content in owed)
            record.items.Add(
                new() { name = content.Name, amount = content.Amount, inventory = content.InventoryName }
            );
        PlayerPrefsKVR.SetString(OwedKey, Json.Write(record));
    }

    void LoadOwed()
    {
        if (PlayerPrefsKVR.GetString(OwedKey, "") is not { Length: > 0 } text)
            return;
        foreach (var item in Json.Read<Owed>(text).items)
            if (KVR_ItemDatabaseConfig.Instance?.itemDatabase.GetValueOrDefault(item.name) is { } known)
                owed.Add(new(known, item.amount, item.inventory));
            else
            {
                unknown.Add(item);
                Log.Warning($"A chest held '{item.name}', which is no item now", this);
            }
    }

    /// <summary>Brings what an earlier game left in an open chest, now or when there is room.</summary>
    void FollowInventory() =>
        Here.Items
            ?.OnInventoryLoadedAndReady(inventory =>
            {
                if (!this.Alive())
                    return;
                watched = inventory;
                watched.ItemRemoved += TryAgain;
                PayOwed();
            });

    protected override void OnDestroy()
    {
        if (watched is not null)
            watched.ItemRemoved -= TryAgain;
    }

    void TryAgain(string itemName, int quantity)
    {
        if (!paying && owed.Count > 0)
            PayOwed();
    }

    /// <summary>The player is just looking at it.</summary>
    bool IsShown(Content content) =>
        setAside?.Contains(content) == true
        || cachedChestContent?.Contains(content) == true
        || offered.Contains(content);

    void PayOwed()
    {
        if (owed.TrueForAll(IsShown))
            return;
        var came = new List<(string Name, int Amount)>();
        Pay(() =>
        {
            foreach (var content in owed.ToArray())
            {
                if (IsShown(content))
                    continue;
                var fits = Add(content);
                if (fits > 0)
                    came.Add((content.Name, fits));
                content.Amount -= fits;
                if (content.Amount <= 0)
                    owed.Remove(content);
            }
        });
        if (came.Count > 0)
            ChestWords.Tell("Delivered", came);
    }
}
