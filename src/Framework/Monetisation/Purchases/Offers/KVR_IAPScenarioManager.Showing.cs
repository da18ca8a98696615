namespace Duskline.Framework;

/// <summary>From conditions that hold to the offer's window.</summary>
public sealed partial class KVR_IAPScenarioManager
{
    const string Category = "IAP Scenario Manager";

    /// <summary>Their windows are up, or on their way.</summary>
    [State] public List<IAPScenario> CurrentlyOpenedOffers = [];

    /// <summary>Ready or shown. One can be in it more than once.</summary>
    [State] public List<IAPScenario> QueuedOffers = [];

    /// <summary>Asked for too early, it looks as soon as it has begun.</summary>
    public void CheckScenarios()
    {
        if (initialized)
            CheckNow();
        else
            Run(CheckLater());
    }

    IEnumerator<Wait> CheckLater()
    {
        yield return Wait.Until(() => initialized);
        CheckNow();
    }

    void CheckNow()
    {
        foreach (var offer in IAPScenarios)
        {
            if (offer.isBought)
                continue;
            var conditions = offer.firstSeenCompleted ? offer.MainScenarios : offer.FirstSeenScenarios;
            if (!conditionManager.EvaluateConditions(conditions))
                offer.offerReady = false;
            else if (!offer.offerReady)
                MakeReady(offer, conditions.openOnMainMenuReturn);
        }
    }

    void MakeReady(IAPScenario offer, bool waitsForMenu)
    {
        bool isFirst = !offer.firstSeenCompleted;
        offer.offerReady = true;
        if (isFirst)
            offer.onCompleted.Add(() => offer.firstSeenCompleted = true);
        offer.onCompleted.Add(() =>
        {
            offer.offerReady = false;
            Save();
        });
        DebugKVR.Log(
            $"{offer.name} Scenario is ready. Open on main menu return: {waitsForMenu}, First Seen: {isFirst}",
            Category
        );
        QueuedOffers.Add(offer);
        if (waitsForMenu)
            Run(ShowInMenu(offer));
        else
            Show(offer);
    }

    IEnumerator<Wait> ShowInMenu(IAPScenario offer)
    {
        yield return Wait.EndOfFrame;
        yield return Wait.Until(() => IsOnMainMenu && offer.offerReady);
        Show(offer);
    }

    void Show(IAPScenario offer)
    {
        if (
            offer.isBought
            || CurrentlyOpenedOffers.Contains(offer)
            || !QueuedOffers.Contains(offer)
            || Here.Screens is not { } windows
        )
            return;
        // Already now: its window takes some frames to come, and the next change of a value would bring another.
        CurrentlyOpenedOffers.Add(offer);
        OfferShownEvent.Raise(offer.name);
        Complete(offer);
        DebugKVR.Log($"{offer.name} Showing Offer", Category);
        windows.SpawnPopup(
            new(offer.OfferWindow.Key, offerSpawnTransform, Asker: windows.Page),
            onUISpawned: window => Spawned(offer, window.Object),
            onFailed: () => Leave(offer)
        );
    }

    static void Complete(IAPScenario offer)
    {
        Action[] actions = [.. offer.onCompleted];
        offer.onCompleted.Clear();
        foreach (var action in actions)
            action();
    }

    void Spawned(IAPScenario offer, SceneObject window)
    {
        if (window.Get<KVR_IAPScenarioOffer>() is { } sign)
        {
            sign.iapScenario = offer;
            sign.OfferDestroyed.Add(Leave);
        }
        totalOfferShown++;
        if (sendAnalytics && analytics.Alive())
        {
            if (!turnOffSaveLoad)
                PlayerPrefsKVR.SetInt(TotalKey, totalOfferShown);
            ReportShown(offer);
            if (window.GetInChildren<KVR_IAPScenarioManagerAccess>(inactive: true) is { } access)
                (access._IAPScenarioManager, access._IAPScenarioEventName) = (
                    this,
                    offer.analyticsEventValue
                );
        }
        OfferSpawnedEvent.Raise((offer.name, window));
    }

    void Leave(IAPScenario offer)
    {
        CurrentlyOpenedOffers.Remove(offer);
        QueuedOffers.Remove(offer);
    }

    /// <summary>It never comes again. A window of it that is open stays.</summary>
    public void OfferBought(string offerName)
    {
        if (IAPScenarios.Find(one => one.name == offerName) is not { } offer)
            return;
        bool isNews = !offer.isBought;
        (offer.isBought, offer.offerReady) = (true, false);
        try
        {
            Complete(offer);
        }
        catch (Exception e)
        {
            KVR_IAPConfig.Instance?.DebugLogError(
                $"Error invoking onCompleted for scenario {offerName}: {e.Message}"
            );
        }
        Save();
        Leave(offer);
        if (isNews)
            Bought.Raise(offerName);
    }
}
