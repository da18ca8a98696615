namespace Duskline.Framework;

/// <summary>What follows a purchase.</summary>
public sealed partial class KVR_IAPButton
{
    const string FirstPurchaseKey = "KVR_FirstPurchase";

    public void PurchaseSuccess(string productID) => PurchaseSuccess(productID, "");

    public void PurchaseSuccess(string productID, string receipt)
    {
        ControlButtonsInteractable(true);
        if (productID != this.productID)
            return;
        if (UsesInternalLogic)
            OnPurchaseSuccess.Raise((productID, receipt));
        // Another button for the same product may have been first: then this one only changes its look.
        bool isFirst = KVR_IAP.Deliver(productID, GrantGoods);
        PurchasedBefore();
        if (
            isFirst
            && DefaultPurchaseSuccessEvent
            && !KVR_IAP.IsPractice
            && KVR_Analytics.Instance.OrNull() is { } hub
        )
            KVR_IAP.Contain(() => hub.SendCustomEvent(analyticsDefaultName));
    }

    void GrantGoods()
    {
        var (names, amounts, merged) = (new List<string>(), new List<int>(), new List<Currency>());
        Collect(Goods);
        if (BonusRewardForFirstPurchase && !PlayerPrefsKVR.HasKey(FirstPurchaseKey))
        {
            PlayerPrefsKVR.SetInt(FirstPurchaseKey, 1);
            Collect(BonusCurrencies);
        }
        if (!isConsumable)
            PurchaseNonConsumable.Raise(packName);
        if (!isConsumable && !alsoHasCurrencies)
            return;
        PurchaseConsumable.Raise((names, amounts));
        Currency.Give(merged, Object);

        // The player sees one number for each thing, whatever it is put together from.
        void Collect(IReadOnlyList<Currency> goods)
        {
            foreach (var one in goods)
            {
                names.Add(one.ItemName);
                amounts.Add(one.Amount);
                if (merged.Find(other => other.ItemName == one.ItemName) is { } same)
                    same.Amount += one.Amount;
                else
                    merged.Add(
                        new()
                        {
                            ItemName = one.ItemName,
                            Inventory = one.Inventory,
                            Amount = one.Amount,
                        }
                    );
            }
        }
    }

    public void PurchaseFail(string productID, string reason)
    {
        ControlButtonsInteractable(true);
        if (productID == this.productID && UsesInternalLogic)
            OnPurchaseFail.Raise((productID, reason));
    }

    /// <summary>Shows a pack as his. What can be bought again stays as it is.</summary>
    public void PurchasedBefore()
    {
        if (isConsumable)
            return;
        isBought = true;
        PurchasedBeforeEvent.Raise(packName);
        notPurchasedGos.SetActive(false);
        purchasedGos.SetActive(true);
        ControlButtonsInteractable(false);
        foreach (var pack in linkedPacks)
            KVR_IAPScenarioManager.Instance.OrNull()?.OfferBought(pack.packName);
        if (destroyOnPurchase)
            World.Destroy(gameObjectToDestroyOnPurchase.OrNull() ?? Object);
    }

    public void CheckParentPack(string parentPackName)
    {
        if (!ParentPacks.Contains(parentPackName))
            return;
        PurchasedBefore();
        Log.Info(
            $"KVR_IAPButton.CheckParentPack: Pack {packName} disabled because parent pack {parentPackName} was purchased"
        );
    }
}
