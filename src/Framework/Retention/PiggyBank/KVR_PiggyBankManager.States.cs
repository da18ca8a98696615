namespace quillmoor.piggybank.runtime;

/// <summary>From closed over filling and the offer to the rest after it.</summary>
public sealed partial class KVR_PiggyBankManager
{
    const float SecondsBetweenChecks = 60;

    Routine? offerTimer;
    Routine? cooldown;

    long OfferSeconds => (long)(Config.offerHours * 3600);

    long CooldownSeconds => (long)(Config.cooldownHours * 3600);

    public void SetState(PiggyBankState newState)
    {
        var old = currentData.state;
        if (newState == old)
            return;
        // Opening and closing the window doesn't give the offer new time.
        var isSameOffer = IsOfferActive();
        currentData.state = newState;
        isSameOffer &= IsOfferActive();
        if (!isSameOffer)
            currentData.lastStateChangeTime = Now;
        OnStateChanged.Raise(old, newState);
        SaveData();
        Config.DebugLog($"PiggyBank state changed: {old} -> {newState} (Timestamp updated: {!isSameOffer})");
    }

    /// <summary>Takes up what was running when the game was closed.</summary>
    void GoOn()
    {
        // Closed with its window open: nobody would ever close that one.
        if (currentData.state == PiggyBankState.OfferShown)
            currentData.state = PiggyBankState.OfferActive;
        if (IsOfferActive())
            if (GetRemainingOfferTime() > TimeSpan.Zero)
                StartOfferTimer();
            else
                ExpireOffer();
        else if (currentData.state is PiggyBankState.Purchased or PiggyBankState.Expired)
        {
            // Set by a clock that ran ahead, it would end in years.
            if (currentData.cooldownEndTime - Now > 2 * CooldownSeconds)
                currentData.cooldownEndTime = Now + CooldownSeconds;
            WaitForCooldown();
        }
    }

    public TimeSpan GetRemainingOfferTime() =>
        IsOfferActive()
            ? TimeSpan.FromSeconds(
                Math.Clamp(currentData.lastStateChangeTime + OfferSeconds - Now, 0, Math.Max(0, OfferSeconds))
            )
            : TimeSpan.Zero;

    void StartOfferTimer()
    {
        offerTimer?.Stop();
        offerTimer = Run(EndOffer((float)GetRemainingOfferTime().TotalSeconds));
    }

    IEnumerator<Wait> EndOffer(float remaining)
    {
        for (; remaining > 0 && IsOfferActive(); remaining--)
            yield return Wait.Seconds(1);
        if (IsOfferActive())
            ExpireOffer();
    }

    void ExpireOffer()
    {
        SetState(PiggyBankState.Expired);
        OnOfferExpired.Raise();
        Report("piggy_expire", Contents);
        StartCooldown();
        Config.DebugLog("Piggy bank offer expired");
    }

    void StartCooldown()
    {
        currentData.cooldownEndTime = Now + CooldownSeconds;
        SaveData();
        WaitForCooldown();
    }

    void WaitForCooldown()
    {
        cooldown?.Stop();
        cooldown = Run(EndCooldown());
    }

    IEnumerator<Wait> EndCooldown()
    {
        while (Now < currentData.cooldownEndTime)
            yield return Wait.Seconds(SecondsBetweenChecks);
        if (currentData.state is not (PiggyBankState.Purchased or PiggyBankState.Expired))
            yield break;
        SetState(PiggyBankState.Closed);
        ResetPiggyBank();
        OnPiggyBankAmountChanged.Raise(0, currentData.cap);
        Config.DebugLog("Piggy bank cooldown ended - button should now show");
    }

    /// <summary>Empty again. The bonus for the first purchase doesn't come back.</summary>
    internal void ResetPiggyBank()
    {
        currentData.currentAmount = 0;
        currentData.cooldownEndTime = 0;
        RecalculateCap();
        Config.DebugLog("Piggy bank reset");
    }
}
