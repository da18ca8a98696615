namespace quillmoor.piggybank.runtime;

/// <summary>
/// What a purchase does to the bank. The goods are handed out by <see cref="KVR_PiggyBankIAPHandler"/>, which
/// hears of it first.
/// </summary>
public sealed partial class KVR_PiggyBankManager
{
    /// <summary>What the bank brings now, with the bonus for the first purchase.</summary>
    internal float Reward => WithBonus(currentData.currentAmount);

    /// <summary>
    /// For a payment of which nobody remembers the offer, as in a new install: what the smallest one brings.
    /// </summary>
    internal float LeastReward =>
        WithBonus(Math.Max(currentData.currentAmount, currentData.cap * Config.purchaseThresh / 100));

    float WithBonus(float amount) =>
        currentData.isFirstTimePurchase ? amount * (1 + Config.firstBonus / 100) : amount;

    void Purchased(string productId)
    {
        if (productId != Config.iapProductId)
            return;
        if (currentPopup.Alive())
        {
            World.Destroy(currentPopup);
            currentPopup = null;
            Config.DebugLog("Popup destroyed immediately after purchase to disable button");
        }
        var reward = Reward;
        currentData.isFirstTimePurchase = false;
        SetState(PiggyBankState.Purchased);
        OnPiggyBankPurchased.Raise(reward);
        currentData.currentAmount = 0;
        SaveData();
        Report("piggy_purchase_success", ("rewardAmount", reward), ("cap", currentData.cap));
        StartCooldown();
        Config.DebugLog(
            $"Piggy bank purchased successfully. Rewarded: {reward} {Config.softCurrencyName}. "
                + "Button should be hidden."
        );
    }

    void PurchaseFailed(string productId, string error)
    {
        if (productId != Config.iapProductId)
            return;
        Report(
            "piggy_purchase_fail",
            ("amount", currentData.currentAmount),
            ("cap", currentData.cap),
            ("error", error)
        );
        // A late answer must not offer a bank that is empty.
        if (currentData.state is not (PiggyBankState.Purchased or PiggyBankState.Closed))
        {
            var wasOpen = IsOfferActive();
            SetState(PiggyBankState.OfferActive);
            if (!wasOpen)
                StartOfferTimer();
        }
        Config.DebugLogError($"Piggy bank purchase failed: {error}");
    }
}
