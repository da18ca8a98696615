namespace quillmoor.piggybank.runtime;

/// <summary>The numbers are part of saved data.</summary>
public enum PiggyBankState
{
    /// <summary>At rest; the next earning opens it.</summary>
    Closed = 0,
    Filling = 1,

    /// <summary>It can be bought, and goes on filling.</summary>
    OfferActive = 2,

    /// <summary>Its window is open; nothing is added meanwhile.</summary>
    OfferShown = 3,
    Purchased = 4,
    Expired = 5,
}

/// <summary>What the bank holds. Times are Unix seconds.</summary>
/// <remarks>The start values are what a stored text without the field means.</remarks>
public sealed class PiggyBankData
{
    const float FirstCap = 1000;

    public float currentAmount;
    public float cap;
    public PiggyBankState state;

    /// <summary>The offer's time runs from here.</summary>
    public long lastStateChangeTime;
    public int adUnlocksToday;
    public int lastAdUnlockDay;

    /// <summary>The bonus for the first purchase is still to be had.</summary>
    public bool isFirstTimePurchase;
    public long cooldownEndTime;

    public static PiggyBankData New() => new() { cap = FirstCap, isFirstTimePurchase = true };
}
