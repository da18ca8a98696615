namespace Duskline.Framework;

/// <summary>Whether the game sells anything, and through whom.</summary>
public sealed class KVR_IAPConfig : KVR_Config
{
    /// <summary>Which adapter brings the store.</summary>
    public enum Providers
    {
        None = 0,
        Store = 1,
    }

    /// <summary>Off: there is no store, and nothing speaks of one.</summary>
    public bool iapEnabled = true;

    /// <summary>Off: the buttons of the store only tell the scene what was pressed.</summary>
    public bool useInternalIAPLogic = true;

    /// <summary>Every purchase is reported to the services that count.</summary>
    public bool sendAnalytics = true;
    public Providers provider;

    /// <summary>The goods are real, the money is not: nobody may count these purchases as sales.</summary>
    [State] public bool isPractice;

    public static KVR_IAPConfig? Instance => Instance<KVR_IAPConfig>();
}
