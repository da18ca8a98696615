namespace Duskline.Framework;

/// <summary>
/// Wakes an object once the store has named a price: before that nothing speaks of a store. Stands above what
/// it wakes. Where progress can't be kept it sleeps on, or somebody would pay for what he loses.
/// </summary>
public sealed class OpensWithStore : Component
{
    [Main] public SceneObject Opens = null!;

    /// <summary>Only with a price for this product.</summary>
    public string Product = "";

    Routine? opening;

    protected override void OnEnable() => opening = Run(Open());

    protected override void OnDisable() => opening?.Stop();

    IEnumerator<Wait> Open()
    {
        yield return Wait.Until(() => Product == "" ? KVR_IAP.HasPrices : KVR_IAP.Sells(Product));
        if (!PlayerPrefsKVR.IsProgressOutOfReach)
            Opens.SetActive(true);
    }
}
