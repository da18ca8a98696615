using quillmoor.uimanager.runtime;

namespace Duskline.Game;

/// <summary>The player's gun slots: what is in them, in his hand and on the screen.</summary>
[Order(1)]
public sealed partial class EquipmentManager : Component
{
    public static EquipmentManager? Instance { get; private set; }

    public int maxGuns = 2;

    /// <summary>Slots for guns that are never lost.</summary>
    public int maxNormalGuns = 1;
    public int maxTempGuns = 1;
    public int maxTemporaryGunBullets = 100;
    public int tempGunExtraLevels = 5;
    public int maxQuickUseItems = 4;
    public AssetRef<Template> inGameGunUiPrefab;
    public AssetRef<Template> inGamEquipmentUiPrefab;
    public AssetRef<Template> reticlePrefab;
    [State] public Reticle? Reticle;
    [State] public int CurrentEquippedGunIndex = -1;

    /// <summary>By slot.</summary>
    [State] public Dictionary<int, GunInfo> currentGunInfos = [];
    [State] public Dictionary<int, ThrowableInfo> currentThrowableInfos = [];
    [State] public Dictionary<string, bool> ItemUnlockStates = [];

#pragma warning disable CS0067 // Raised as soon as guns can be equipped.
    public event Action<GunInfo>? OnGunEquipped;
    public event Action? OnGunUIsDestroyed;
    public event Action? OnReticleSpawned;
#pragma warning restore CS0067
    public SceneEvent OnEquipmentMenuClosed = new();

    public GunInfo? CurrentEquippedGunInfo => currentGunInfos.GetValueOrDefault(CurrentEquippedGunIndex);

    [OnReset]
    static void Forget() => Instance = null;

    protected override void Awake() => Instance = this;

    /// <summary>Puts the guns of all slots into the player's hand, the first one ready.</summary>
    public void SpawnSlottedGuns() => NotYet(nameof(SpawnSlottedGuns));

    /// <summary>Gives him a gun for as long as its bullets last.</summary>
    public void SpawnAndSetupTempGun(GunItem gunItem) => NotYet(nameof(SpawnAndSetupTempGun));

    public void AddTemporaryBullets() => NotYet(nameof(AddTemporaryBullets));

    public void DestroyAllTempGuns() => NotYet(nameof(DestroyAllTempGuns));

    public void DestroyGunUIs() => NotYet(nameof(DestroyGunUIs));

    public void Slot(int index, GunItem gunItem) => NotYet(nameof(Slot));

    public bool GetSlottedGun(int index, out GunItem? item)
    {
        item = currentGunInfos.GetValueOrDefault(index)?.GunItem;
        return item is not null;
    }

    public bool IsSlotted(GunItem gunItem, out int slotIndex)
    {
        foreach (var (slot, info) in currentGunInfos)
            if (info.GunItem == gunItem)
            {
                slotIndex = slot;
                return true;
            }
        slotIndex = -1;
        return false;
    }

    public bool IsUnlocked(string gunItemName) => ItemUnlockStates.GetValueOrDefault(gunItemName);

    public void Unlock(GunItem gunItem, bool notify) => NotYet(nameof(Unlock));

    public bool TryThrow(SpawnableItem item)
    {
        NotYet(nameof(TryThrow));
        return false;
    }

    public bool TryConsume(SpawnableItem item)
    {
        NotYet(nameof(TryConsume));
        return false;
    }

    void NotYet(string operation) => Log.Warning($"EquipmentManager cannot do this yet: {operation}", this);
}
