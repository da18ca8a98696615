namespace Duskline.Framework;

/// <summary>Stands on an offer's window and tells when that has gone: before, the offer can't come again.</summary>
public sealed class KVR_IAPScenarioOffer : Component
{
    [State] public IAPScenario? iapScenario;
    public SceneEvent<IAPScenario> OfferDestroyed = new();

    protected override void OnDestroy()
    {
        if (iapScenario is not null)
            OfferDestroyed.Raise(iapScenario);
    }
}
