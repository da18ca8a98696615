namespace quillmoor.piggybank.runtime;

/// <summary>For trying it out by hand.</summary>
public sealed partial class KVR_PiggyBankManager
{
    string Filling => $"{currentData.currentAmount}/{currentData.cap}";

    public void DebugAddCurrency(float amount)
    {
        Config.DebugLog(
            $"Debug: Attempting to add {amount} currency. Current state: {currentData.state}, "
                + $"Enabled: {Config.isEnabled}"
        );
        Config.DebugLog($"Debug: Current amount: {Filling}");
        AddToPiggyBank(amount, PiggyBankEarnSource.DebugGrants);
        Config.DebugLog($"Debug: After adding - Current amount: {Filling}, State: {currentData.state}");
    }

    public void DebugTestCurrencyEarned(float amount) =>
        OnCurrencyEarned(Config.softCurrencyName, amount, PiggyBankEarnSource.LevelRewards);

    public void DebugForceFull()
    {
        Config.DebugLog($"BEFORE Force Full - Amount: {Filling}, State: {currentData.state}");
        currentData.currentAmount = currentData.cap;
        SetState(PiggyBankState.OfferActive);
        OnPiggyBankFull.Raise();
        StartOfferTimer();
        Config.DebugLog($"AFTER Force Full - Amount: {Filling}, State: {currentData.state}");
        Config.DebugLog($"IsAvailableForPurchase: {IsAvailableForPurchase()}");
    }

    public void DebugReset()
    {
        SetState(PiggyBankState.Closed);
        ResetPiggyBank();
    }

    public void DebugSimulatePurchase() => Purchased(Config.iapProductId);

    public void DebugSetCap(float newCap)
    {
        Config.DebugLog($"Debug: Forcefully setting cap to {newCap}.");
        currentData.cap = newCap;
        if (currentData.state == PiggyBankState.OfferActive && newCap > currentData.currentAmount)
        {
            SetState(PiggyBankState.Filling);
            Config.DebugLog("Debug: State changed from OfferActive to Filling because new cap is higher.");
        }
        SaveData();
        OnPiggyBankAmountChanged.Raise(currentData.currentAmount, newCap);
        Config.DebugLog($"Debug: New cap is {newCap}, Current state is {currentData.state}");
    }

    public void DebugShowStatusPopup() => ShowStatusPopup();

    public void DebugShowProgressInfo() => ShowStatusPopup();

    public void DebugShowCurrentStatus()
    {
        Config.DebugLog("=== PIGGY BANK STATUS ===");
        Config.DebugLog($"State: {currentData.state}");
        Config.DebugLog($"Amount: {Filling}");
        Config.DebugLog($"Fill Percentage: {GetFillPercentage() * 100:F1}%");
        Config.DebugLog($"Available for Purchase: {IsAvailableForPurchase()}");
        Config.DebugLog($"Enabled: {Config.isEnabled}");
        Config.DebugLog("========================");
    }
}
