using Duskline.Framework;

namespace quillmoor.chestsytem.runtime;

/// <summary>Shows one thing from a chest: its picture, its name and how many.</summary>
public sealed class KVR_ChestContentUI : Component
{
    public Image? Icon;
    public Text? Name;
    public Text? Description;
    public Text? Amount;

    /// <summary>Hidden until there is a chance to show.</summary>
    public SceneObject? dropChancesRoot;
    public Text? dropchancesText;

    /// <summary>None: the game's own.</summary>
    public KVR_LocalizationSource? LocalizationSource;

    public void SetContent(string name, int amount, Sprite? icon)
    {
        Icon.OrNull()?.Sprite = icon;
        if (KVR_ItemDatabaseConfig.Instance is not { } items)
            return;
        if (Name.Alive())
            Name.Text = items.LocalizeItemName(name, Name);
        if (Amount.Alive())
            Amount.Text = items.LocalizeItemAmount(name, Amount, amount);
    }

    public void SetContent(string name, string description, int amount, Sprite? icon)
    {
        SetContent(name, amount, icon);
        if (Description.Alive() && KVR_ItemDatabaseConfig.Instance is { } items)
            Description.Text = items.LocalizeItemDescription(name, Description, description);
    }

    public void SetDropChance(int dropChance, string dropChanceKey)
    {
        dropChancesRoot.OrNull()?.SetActive(true);
        var value = NumberText.Of(dropChance);
        if (dropchancesText.Alive())
            dropchancesText.Text = Localize(dropChanceKey, dropchancesText, value + "%", value);
    }

    public string Localize(string key, Text? text, string defaultValue, string value) =>
        ChestWords.Localize(LocalizationSource.OrNull() ?? ChestWords.Source, key, text, defaultValue, value);
}
