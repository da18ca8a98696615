using System.Text.Json;

namespace quillmoor.piggybank.runtime;

/// <summary>
/// The piggy bank: keeps a part of what the player earns. Half full it can be bought for some time; after that
/// it rests and begins anew.
/// </summary>
public sealed partial class KVR_PiggyBankManager : KVR_MonoInitializableBase
{
    const string DataKey = "PiggyBankData";

    /// <summary>A record that could not be read, for whoever has to help the player.</summary>
    const string UnreadableKey = "PiggyBankData_Unreadable";

    static readonly TimeSpan firstLook = TimeSpan.FromSeconds(1);
    static readonly TimeSpan betweenLooks = TimeSpan.FromMilliseconds(100);

    /// <summary>Null until its start-up step has run.</summary>
    public static KVR_PiggyBankManager? Instance { get; private set; }

    public static event Action? OnManagerInitialized;

    /// <summary>Amount and cap.</summary>
    public static event Action<float, float>? OnPiggyBankAmountChanged;

    /// <summary>Before and now.</summary>
    public static event Action<PiggyBankState, PiggyBankState>? OnStateChanged;

    /// <summary>Half full, that is: from now on it can be bought.</summary>
    public static event Action? OnPiggyBankFull;
    public static event Action? OnOfferExpired;

    /// <summary>With what it brought.</summary>
    public static event Action<float>? OnPiggyBankPurchased;

    public bool waitForRemoteConfigToInitialize = true;

    [State] public bool remoteValuesFetched;

    [State] public PiggyBankData currentData = PiggyBankData.New();

    KVR_IAP? followedStore;

    public KVR_PiggyBankConfig Config =>
        KVR_PiggyBankConfig.Instance ?? throw new InvalidOperationException("PiggyBankConfig is missing");

    public PiggyBankData CurrentData => currentData;

    public override string Id => "PiggyBankManager";
    public override bool IsCritical => false;

    static long Now => World.Clock.GetUtcNow().ToUnixTimeSeconds();

    [OnReset]
    static void Forget()
    {
        Instance = null;
        (OnManagerInitialized, OnPiggyBankFull, OnOfferExpired) = (null, null, null);
        (OnPiggyBankAmountChanged, OnStateChanged, OnPiggyBankPurchased) = (null, null, null);
    }

    protected override async Task InitializeStart(CancellationToken token)
    {
        if (this.IsSpare(Instance))
        {
            InitializeSuccess();
            return;
        }
        Instance = this;
        Object.SurviveLoads();
        Object.GetOrAdd<KVR_PiggyBankOnWin>();
        LoadData();
        GoOn();
        Config.DebugLog(
            $"PiggyBank initialized. State: {currentData.state}, Amount: {currentData.currentAmount}/"
                + $"{currentData.cap}, IsFirstTimePurchase: {currentData.isFirstTimePurchase}"
        );
        if (!remoteValuesFetched && waitForRemoteConfigToInitialize)
            await WaitForRemoteValues(token);
        remoteValuesFetched = true;
        if (!this.Alive())
            return;
        FollowStore(KVR_IAP.Instance);
        OnManagerInitialized.Raise();
        InitializeSuccess();
    }

    async Task WaitForRemoteValues(CancellationToken token)
    {
        await Task.Delay(firstLook, Clock, token);
        while (
            !token.IsCancellationRequested
            && KVR_RemoteManager.Instance.OrNull() is not { isRemoteConfigReady: true }
        )
            await Task.Delay(betweenLooks, Clock, token);
        if (!this.Alive())
            return;
        RecalculateCap();
        Config.DebugLog("Remote config values applied to PiggyBank");
    }

    protected override void OnDestroy() => FollowStore(null);

    void FollowStore(KVR_IAP? store)
    {
        if (followedStore.Alive())
        {
            followedStore.onProductPurchasedEvent -= Purchased;
            followedStore.onProductPurchaseFailedEvent -= PurchaseFailed;
        }
        followedStore = store;
        if (!store.Alive())
            return;
        store.onProductPurchasedEvent += Purchased;
        store.onProductPurchaseFailedEvent += PurchaseFailed;
    }

    /// <summary>One that cannot be read is put aside, and the bank begins anew.</summary>
    void LoadData()
    {
        var text = PlayerPrefsKVR.GetString(DataKey, "");
        currentData = PiggyBankData.New();
        if (text != "")
            try
            {
                currentData = Json.Read<PiggyBankData>(text);
            }
            catch (JsonException error)
            {
                PlayerPrefsKVR.SetString(UnreadableKey, text);
                Config.DebugLogError($"The piggy bank cannot be read and begins anew: {error.Message}");
            }
        Config.DebugLog(
            $"Loading PiggyBankData. IsFirstTimePurchase (after load): {currentData.isFirstTimePurchase}"
        );
    }

    void SaveData()
    {
        Config.DebugLog($"Saving PiggyBankData. IsFirstTimePurchase: {currentData.isFirstTimePurchase}");
        PlayerPrefsKVR.SetString(DataKey, Json.Write(currentData));
    }

    public float GetCurrentAmount() => currentData.currentAmount;

    public float GetCurrentCap() => currentData.cap;

    /// <summary>0 to 1.</summary>
    public float GetFillPercentage() => currentData.cap > 0 ? currentData.currentAmount / currentData.cap : 0;

    public PiggyBankState GetCurrentState() => currentData.state;

    public bool IsOfferActive() =>
        currentData.state is PiggyBankState.OfferActive or PiggyBankState.OfferShown;

    public bool IsAvailableForPurchase() => IsOfferActive();

    static void Report(string eventName, params (string Name, object? Value)[] parameters) =>
        PiggyBankEvents.Send(eventName, parameters);

    (string, object?)[] Contents =>
        [
            ("amount", currentData.currentAmount),
            ("cap", currentData.cap),
            ("percentFull", GetFillPercentage() * 100),
        ];
}
