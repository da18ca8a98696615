namespace Duskline.Framework;

/// <summary>What is kept of each offer, and the way to the store for whoever has none of his own.</summary>
public sealed partial class KVR_IAPScenarioManager
{
    const string saveKey = "KVR_IAPScenarioManager_";

    // The blank is in what players have stored.
    const string TotalKey = saveKey + " totalOfferShown";

    void Save()
    {
        if (turnOffSaveLoad)
            return;
        foreach (var offer in IAPScenarios)
        {
            PlayerPrefsKVR.SetBool(SeenKey(offer.name), offer.firstSeenCompleted);
            PlayerPrefsKVR.SetBool(BoughtKey(offer.name), offer.isBought);
        }
        PlayerPrefsKVR.SetInt(TotalKey, totalOfferShown);
    }

    void Load()
    {
        if (turnOffSaveLoad)
            return;
        foreach (var offer in IAPScenarios)
            Load(offer);
        totalOfferShown = PlayerPrefsKVR.GetInt(TotalKey, 0);
    }

    void Load(IAPScenario offer)
    {
        if (turnOffSaveLoad)
            return;
        offer.firstSeenCompleted = PlayerPrefsKVR.GetBool(SeenKey(offer.name), false);
        offer.isBought = PlayerPrefsKVR.GetBool(BoughtKey(offer.name), false);
    }

    static string SeenKey(string offer) => $"{saveKey}{offer}_firstSeen";

    static string BoughtKey(string offer) => $"{saveKey}{offer}_isBought";

    /// <summary>It was bought, whether or not there is a manager that knows it.</summary>
    internal static void End(string offerName)
    {
        PlayerPrefsKVR.SetBool(BoughtKey(offerName), true);
        if (Instance.OrNull() is { } manager && manager.IAPScenarios.Exists(offer => offer.name == offerName))
            manager.OfferBought(offerName);
        else
            Bought.Raise(offerName);
    }

    /// <summary>Also before the manager has begun.</summary>
    public static bool IsBought(string offerName) => PlayerPrefsKVR.GetBool(BoughtKey(offerName), false);

    public int GetInt(string key, int defaultValue = 0) => PlayerPrefsKVR.GetInt(key, defaultValue);

    public void SetInt(string key, int value) => PlayerPrefsKVR.SetInt(key, value);

    public float GetFloat(string key, float defaultValue = 0) => PlayerPrefsKVR.GetFloat(key, defaultValue);

    public void SetFloat(string key, float value) => PlayerPrefsKVR.SetFloat(key, value);

    public string GetString(string key, string defaultValue = "") =>
        PlayerPrefsKVR.GetString(key, defaultValue);

    public void SetString(string key, string value) => PlayerPrefsKVR.SetString(key, value);

    public bool HasKey(string key) => PlayerPrefsKVR.HasKey(key);

    public void DeleteKey(string key) => PlayerPrefsKVR.DeleteKey(key);
}
