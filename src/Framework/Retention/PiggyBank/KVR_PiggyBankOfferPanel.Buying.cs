namespace quillmoor.piggybank.runtime;

/// <summary>How long the offer stands, and what comes of it.</summary>
public sealed partial class KVR_PiggyBankOfferPanel
{
    const float HurryBelow = 1800;
    const float LastChanceBelow = 300;

    static readonly Color lastChance = new(1, 0, 0);
    static readonly Color hurry = new(1, 235 / 255f, 4 / 255f);

    void StartTimer(float offerHours)
    {
        timerCoroutine?.Stop();
        remainingTime = offerHours * 3600;
        timerCoroutine = Run(CountDown());
    }

    IEnumerator<Wait> CountDown()
    {
        while (remainingTime > 0 && isVisible)
        {
            UpdateTimerUI();
            yield return Wait.Seconds(1);
            remainingTime--;
        }
        if (isVisible)
            OnOfferExpired();
    }

    void UpdateTimerUI()
    {
        if (!timerText.Alive())
            return;
        var left = (int)remainingTime;
        timerText.Text = FormattableString.Invariant($"{left / 3600:00}:{left / 60 % 60:00}:{left % 60:00}");
        timerText.Color =
            remainingTime < LastChanceBelow ? lastChance
            : remainingTime < HurryBelow ? hurry
            : Color.White;
    }

    void OnPurchaseClicked()
    {
        if (isPurchasing)
            return;
        isPurchasing = true;
        loadingIndicator.OrNull()?.SetActive(true);
        LetBuy(false);
        PiggyBankEvents.Send(
            "piggy_purchase_button_clicked",
            ("amount", Amount),
            ("estimated_reward", iapHandler.OrNull()?.GetEstimatedReward() ?? 0),
            ("is_first_time", iapHandler.OrNull()?.IsFirstTimePurchase() ?? false)
        );
        if (iapHandler.Alive())
        {
            iapHandler.InitiatePurchase();
            return;
        }
        DebugKVR.LogError("IAP Handler not found", Category);
        OnPurchaseFailed("IAP Handler not available");
    }

    void OnPurchaseFailed(string error)
    {
        isPurchasing = false;
        loadingIndicator.OrNull()?.SetActive(false);
        LetBuy(true);
        Tell("PB_Failed", "Purchase failed. Please try again.", 3);
        DebugKVR.LogError($"Purchase failed: {error}", Category);
    }

    void OnPurchaseCompleted(float rewardAmount)
    {
        isPurchasing = false;
        celebrationEffect.OrNull()?.Play();
        Tell(
            "PB_Received",
            "Received {[amount]} coins!",
            3,
            ("amount", PiggyBankText.FormatCurrency(rewardAmount))
        );
        Tween.Call(2, HidePanel).Link(this);
    }

    static void Tell(
        string term,
        string usual,
        float seconds,
        params ReadOnlySpan<(string Name, string Value)> values
    ) => Here.Screens?.SpawnDefaultTextbox(PiggyBankText.Say(term, usual, values), seconds);

    void OnOfferExpired()
    {
        PiggyBankEvents.Send("piggy_offer_expired", ("amount", Amount));
        Tell("PB_Expired", "Offer expired!", 2);
        HidePanel();
    }

    void OnCloseClicked()
    {
        PiggyBankEvents.Send(
            "piggy_offer_panel_closed",
            ("amount", Amount),
            ("time_remaining", remainingTime)
        );
        HidePanel();
    }

    public void DebugShowOffer() => ShowOffer();

    public void DebugTestPurchaseSuccess() => OnPurchaseCompleted(1000);

    public void DebugTestPurchaseFailed() => OnPurchaseFailed("Debug test error");

    public void DebugForceHide() => HidePanel();
}
