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
    public sealed class Product
    {
        /// <summary>The name under which the store knows it.</summary>
        public string id = "";
        public ProductType type;

        /// <summary>What the store for practice asks.</summary>
        public float practicePrice = 0.99f;

        /// <summary>None: a listener of the game hands out what was bought.</summary>
        public List<Currency> goods = [];
    }

    public List<Product> products = [];

    public static StoreCatalog? Instance => Assets.Load<StoreCatalog>("services/products");

    public static IReadOnlyList<Currency> GoodsOf(string productId) =>
        Instance?.products.Find(product => product.id == productId)?.goods ?? [];
}
