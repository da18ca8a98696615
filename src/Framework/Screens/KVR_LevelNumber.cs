namespace Duskline.Framework;

/// <summary>A label with the number of the level that comes next.</summary>
public sealed class KVR_LevelNumber : Component
{
    public Text? levelNumberText;
    public string localizationKey = "UI_LevelNumber";

    protected override void OnEnable() => UpdateLevelText();

    public void UpdateLevelText()
    {
        if (Here.Hub is not { } hub || !levelNumberText.Alive())
            return;
        var level = NumberText.Of(hub.globalLevelIndex);
        if (KVR_LocalizationManager.Instance.OrNull()?.LocalizationSource.OrNull() is { } words)
            words.GetLocalizedValueAndAddLocalize(
                localizationKey,
                levelNumberText,
                new Dictionary<string, string> { ["level"] = level }
            );
        else
            levelNumberText.Text = $"Level {level}";
    }
}
