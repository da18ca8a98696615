namespace Duskline.Engine;

/// <summary>A set of the layers 0 to 31.</summary>
public readonly record struct Layers(uint Bits)
{
    /// <summary>
    /// Things that only rays and searches find, as the points that aim is drawn to.
    /// </summary>
    public static Layers Untouchable { get; internal set; }

    /// <summary>Rays pass through it unless a mask names it.</summary>
    public const int NoRays = 2;

    public static Layers None => new(0);
    public static Layers All => new(uint.MaxValue);

    /// <summary>What a ray can hit if nothing else is said.</summary>
    public static Layers Default => new(~(1u << NoRays));

    /// <summary>By number; filled from content, "" where a layer has no name.</summary>
    public static string[] Names { get; internal set; } = new string[32];

    /// <summary>The lowest layer in the set, or −1.</summary>
    public int Lowest => Bits == 0 ? -1 : BitOperations.TrailingZeroCount(Bits);

    public static Layers Of(params ReadOnlySpan<int> layers)
    {
        uint bits = 0;
        foreach (int layer in layers)
            bits |= 1u << layer;
        return new(bits);
    }

    /// <summary>Unknown names are left out.</summary>
    public static Layers Of(params ReadOnlySpan<string> names)
    {
        uint bits = 0;
        foreach (string name in names)
            if (Number(name) is >= 0 and var layer)
                bits |= 1u << layer;
        return new(bits);
    }

    /// <summary>The layer of this name, or −1.</summary>
    public static int Number(string name) => Array.IndexOf(Names, name);

    public bool Has(int layer) => (Bits & (1u << layer)) != 0;

    public static Layers operator |(Layers a, Layers b) => new(a.Bits | b.Bits);
}
