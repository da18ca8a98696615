namespace quillmoor.piggybank.runtime;

/// <summary>What goes in, and how much fits.</summary>
public sealed partial class KVR_PiggyBankManager
{
    const string LevelKey = "PlayerLevel";

    /// <summary>So full it can be bought.</summary>
    const float OfferFrom = 0.5f;

    /// <summary>The more the player has reached, the more fits.</summary>
    public void SetPlayerLevel(int level)
    {
        PlayerPrefsKVR.SetInt(LevelKey, level);
        RecalculateCap();
    }

    void RecalculateCap()
    {
        var level = PlayerPrefsKVR.GetInt(LevelKey, 1);
        currentData.cap = Math.Min(Config.capBase + Config.capPerLevel * level, Config.capMax);
        SaveData();
        Config.DebugLog($"Piggy bank cap recalculated: {currentData.cap} (Player Level: {level})");
    }

    public void AddToPiggyBankOnWin(int amount) => AddToPiggyBank(amount, PiggyBankEarnSource.LevelRewards);

    /// <summary>Something was earned; the rule decides how much of it goes in.</summary>
    public void AddToPiggyBank(float baseAmount, PiggyBankEarnSource source)
    {
        Config.DebugLog($"AddToPiggyBank called: baseAmount={baseAmount}, source={source}");
        if (!Config.isEnabled)
        {
            Config.DebugLogWarning("Piggy bank is disabled in config");
            return;
        }
        if (currentData.state == PiggyBankState.Closed)
        {
            Config.DebugLog("State was Closed, changing to Filling");
            SetState(PiggyBankState.Filling);
        }
        if (currentData.state is not (PiggyBankState.Filling or PiggyBankState.OfferActive))
        {
            Config.DebugLogWarning($"State is {currentData.state}, not Filling or OfferActive - exiting");
            return;
        }
        if (!Config.includedSources.Contains(source))
        {
            Config.DebugLogError(
                $"Source {source} is not in includedSources list. "
                    + $"Current sources: [{string.Join(", ", Config.includedSources)}]"
            );
            return;
        }
        // Less than nothing would take from the player, and no number at all would stay for ever.
        if (EarnedFrom(baseAmount) is var earned && earned > 0)
            Bank(earned, source);
    }

    float EarnedFrom(float baseAmount)
    {
        var share = Config.earnPercent / 100 * baseAmount;
        return Config.earnRule switch
        {
            PiggyBankEarnRule.Percentage => share,
            PiggyBankEarnRule.FlatBonus => Config.flatEarn,
            PiggyBankEarnRule.Combined => share + Config.flatEarn,
            _ => 0,
        };
    }

    /// <summary>Went in since the player was told last.</summary>
    float untold;

    internal int TakeUntold()
    {
        var amount = (int)MathF.Round(untold);
        untold = 0;
        return amount;
    }

    void Bank(float earned, PiggyBankEarnSource source)
    {
        var before = currentData.currentAmount;
        // A size that was served smaller takes nothing away.
        var amount = Math.Max(before, Math.Min(before + earned, currentData.cap));
        currentData.currentAmount = amount;
        untold += amount - before;
        Config.DebugLog($"Amount updated: {before} + {earned} = {amount} (capped at {currentData.cap})");
        OnPiggyBankAmountChanged.Raise(amount, currentData.cap);
        if (currentData.state == PiggyBankState.Filling && GetFillPercentage() >= OfferFrom)
        {
            SetState(PiggyBankState.OfferActive);
            OnPiggyBankFull.Raise();
            StartOfferTimer();
        }
        SaveData();
        Report(
            $"piggy_fill:{source}",
            ("amount", amount),
            ("percentFull", GetFillPercentage() * 100),
            ("earnedAmount", earned)
        );
        Config.DebugLog($"Added {earned} to piggy bank from {source}. Total: {amount}/{currentData.cap}");
    }

    /// <summary>For games that report everything that is earned. Never opens a closed bank.</summary>
    public void OnCurrencyEarned(string currencyName, float earnedAmount, PiggyBankEarnSource source)
    {
        if (
            !Config.isEnabled
            || currentData.state == PiggyBankState.Closed
            || earnedAmount <= 0
            || currencyName != Config.softCurrencyName
        )
            return;
        AddToPiggyBank(earnedAmount, source);
        Config.DebugLog($"Currency earned and added to piggy: {currencyName} +{earnedAmount} from {source}");
    }
}
