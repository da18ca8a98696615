namespace Duskline.Framework;

/// <summary>How often a product can be bought.</summary>
public enum ProductType
{
    Consumable,
    NonConsumable,
}

/// <summary>What the game sells, and what the buyer gets. Prices come from the store.</summary>
public sealed class StoreCatalog : Asset
{
    /// <summary>One product.</summary>
    public class Product
    {
        /// <summary>The name under which the store knows it.</summary>
        public string id = "";

        /// <summary>
        /// Players read what the words say for "ID_" and this, else the name itself. None: that of its goods.
        /// </summary>
        public string name = "";

        /// <summary>What the store for practice asks.</summary>
        public float practicePrice = 0.99f;

        /// <summary>None: a listener of the game hands out what was bought.</summary>
        public List<Currency> goods = [];

        public virtual ProductType Type => ProductType.Consumable;

        /// <summary>The store has named its price, and nothing else is in the way of selling it.</summary>
        public virtual bool IsOffered => KVR_IAP.Sells(id);

        /// <summary>The term of its name.</summary>
        public string Title => "ID_" + (name != "" || goods.Count == 0 ? name : goods[0].ItemName);
    }

    /// <summary>
    /// Stands for some hours, rests, and comes again until it is bought. Its clock and that it was bought are
    /// stored under its name: a new name makes it a new offer.
    /// </summary>
    public sealed class Offer : Product
    {
        public Sprite? picture;

        /// <summary>The player has come that far.</summary>
        public int level = 3;
        public float hours = 24;
        public float restHours = 72;

        public override ProductType Type => ProductType.NonConsumable;

        public override bool IsOffered =>
            base.IsOffered
            && KVR_GameSettings.Instance.OrNull() is { IsInitializationCompleted: true } hub
            && hub.globalLevelIndex >= level;

        public bool IsBought => KVR_IAPScenarioManager.IsBought(name);
    }

    /// <summary>So many of one thing each.</summary>
    public List<Product> packs = [];
    public List<Offer> offers = [];

    /// <summary>Sold elsewhere than on the shop's shelves.</summary>
    public List<Product> others = [];

    public static StoreCatalog? Instance => Assets.Load<StoreCatalog>("services/products");

    /// <summary>As they stand in the shop: what brings the same thing stands together, wherever it was added.</summary>
    public IEnumerable<Product> PacksByKind =>
        packs.GroupBy(static pack => pack.goods.FirstOrDefault()?.ItemName).SelectMany(static kind => kind);

    public IEnumerable<Product> Products => packs.Concat(offers).Concat(others);

    public static Product? Find(string productId) =>
        Instance?.Products.FirstOrDefault(product => product.id == productId);

    public static IReadOnlyList<Currency> GoodsOf(string productId) => Find(productId)?.goods ?? [];

    protected override IEnumerable<Fault> FindFaults()
    {
        foreach (var same in Products.GroupBy(product => product.id))
            if (same.Count() > 1)
                yield return new($"several products have the id '{same.Key}'", same.Key);
        foreach (var same in offers.GroupBy(offer => offer.name))
            if (same.Key == "" || same.Count() > 1)
                yield return new($"each offer needs a name of its own, not '{same.Key}'", same.First().id);
        foreach (var pack in packs)
            if (pack.goods.Count != 1)
                yield return new($"a pack holds one kind of goods, {pack.id} {pack.goods.Count}", pack.id);
        foreach (var offer in offers)
            if (offer.goods.Count == 0)
                yield return new($"the offer {offer.id} holds nothing", offer.id);
        var items = KVR_ItemDatabaseConfig.Instance?.itemDatabase ?? [];
        foreach (var goods in Products.SelectMany(product => product.goods))
            if (!items.TryGetValue(goods.ItemName, out var item))
                yield return new($"no item '{goods.ItemName}'", goods.ItemName, items.Keys);
            else if (item.MaxQuantity > 0)
                yield return new(
                    $"'{goods.ItemName}' fills up: a part of what was paid for would be lost",
                    goods.ItemName
                );
    }
}
