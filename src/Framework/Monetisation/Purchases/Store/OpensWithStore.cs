namespace Duskline.Framework;

/// <summary>
/// Wakes an object once the store has named a price: before that nothing speaks of a store. Stands above what
/// it wakes. Where progress can't be kept it sleeps on, or somebody would pay for what he loses.
/// </summary>
public sealed class OpensWithStore : Component
{
    [Main] public SceneObject Opens = null!;

    /// <summary>Not before the player has come that far.</summary>
    public int Level;

    /// <summary>Once this offer has been bought, it goes and stays away.</summary>
    public string Offer = "";

    Routine? opening;

    protected override void OnEnable()
    {
        KVR_IAPScenarioManager.Bought += Close;
        opening = Run(Open());
    }

    protected override void OnDisable()
    {
        KVR_IAPScenarioManager.Bought -= Close;
        opening?.Stop();
    }

    IEnumerator<Wait> Open()
    {
        yield return Wait.Until(() =>
            KVR_IAP.HasPrices
            && KVR_GameSettings.Instance.OrNull() is { IsInitializationCompleted: true } hub
            && hub.globalLevelIndex >= Level
        );
        if (!PlayerPrefsKVR.IsProgressOutOfReach && !KVR_IAPScenarioManager.IsBought(Offer))
            Opens.SetActive(true);
    }

    void Close(string offer)
    {
        if (offer == Offer)
            Opens.SetActive(false);
    }
}
