using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>How one currency is shown.</summary>
public sealed class CurrencyInfo
{
    public KVR_Item? currencyItem;

    /// <summary>The icons that fly to or from its counter.</summary>
    public AssetRef<Template> particlePrefab;
    public bool hasCustomParticleSettings;
    public ParticleSettings particleSettings = new();

    /// <summary>A counter of its own kind.</summary>
    public AssetRef<Template> currencyPrefab;
    public KVR_AudioPlay? sfx;
    public bool hasAddMoreButton = true;

    /// <summary>Its counter stays when there is none of it.</summary>
    public bool showIfZero = true;
    public bool spawnCurrencyChangeParticle = true;
    public bool hasImageOverrides;
    public OverrideImage bgOverride = new();
    public OverrideImage addMoreOverride = new();
}

/// <summary>Another picture and colour for a part of a counter.</summary>
public sealed class OverrideImage
{
    public Sprite? sprite;
    public Color color = Color.White;

    internal void Apply(Image? image)
    {
        if (!image.Alive())
            return;
        image.Sprite = sprite ?? image.Sprite;
        image.Color = color;
    }
}

/// <summary>How many icons fly.</summary>
public sealed class ParticleSettings
{
    /// <summary>One burst with as many as there is money, within bounds; else a stream.</summary>
    public bool rateIsQuantity;
    public Vector2 particlesMinMax = new(1, 20);
    public int ratePerSecond = 75;

    public (bool IsBurst, int Rate) GetParticleRate(int quantity) =>
        rateIsQuantity
            ? (true, Math.Clamp(quantity, (int)particlesMinMax.X, (int)particlesMinMax.Y))
            : (false, ratePerSecond);
}
