using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>After an upgrade each value counts up to its new one.</summary>
public sealed partial class KVR_ItemInventoryUIController
{
    public AssetRef<Template> levelledUpInfoUi;
    public AssetRef<Template> levelledUpStatInfoUi;
    public float levelledUpUiAnimDuration = 0.25f;

    /// <summary>Seconds that the notice stays once the first value has arrived.</summary>
    public float levelledUpUiDestroyDelay = 0.25f;
    public ScaleShakePunchAnimationOptions levelledupTextScaleAnimationOptions = new();

    public void SpawnLevelledUpUITextBox(LevelledUpUIInfo info)
    {
        if (!levelledUpInfoUi.IsSet || Here.Screens is not { } screens)
            return;
        screens.SpawnPopupWithAssetReference(
            levelledUpInfoUi,
            currentItemDetailsUi.OrNull()?.TransformAt(ItemDetailsParts.Transforms.Stage),
            notice =>
            {
                bool destroying = false;
                notice.SetSprite(LearnedParts.Images.Icon, info.itemIcon);
                var grown = info.stats.Where(stat => ChangeOf(stat) != "").ToList();
                if (grown.Count == 0)
                    RemoveOnce();
                foreach (var stat in grown)
                    screens.SpawnPopupWithAssetReference(
                        levelledUpStatInfoUi,
                        notice.TransformAt(LearnedParts.Transforms.Rows),
                        row =>
                        {
                            row.SetSprite(LearnedRowParts.Images.Icon, stat.Value.Icon);
                            row.SetText(LearnedRowParts.Texts.Value, Format(stat.Key, stat.Value.Before));
                            row.SetText(LearnedRowParts.Texts.More, ChangeOf(stat));
                            CountUp(row, stat.Key, stat.Value.Before, stat.Value.Change, RemoveOnce);
                        }
                    );

                void RemoveOnce()
                {
                    if (destroying)
                        return;
                    destroying = true;
                    Run(Remove(notice));
                }
            }
        );
    }

    string ChangeOf(KeyValuePair<string, (Sprite? Icon, float Before, float Change, bool)> stat) =>
        FormatChange(stat.Key, stat.Value.Before, stat.Value.Before + stat.Value.Change);

    void CountUp(KVR_UIElement row, string stat, float before, float change, Action onDone)
    {
        float running = before;
        Tween
            .Value(
                () => running,
                value =>
                {
                    running = value;
                    row.SetText(LearnedRowParts.Texts.Value, Format(stat, value));
                },
                before + change,
                levelledUpUiAnimDuration
            )
            .RealTime()
            .Link(row)
            .OnComplete(() =>
            {
                if (row.TextAt(LearnedRowParts.Texts.Value)?.Get<Rect>() is { } label)
                    KVR_UIAnimationHelper
                        .ScaleShakePunchAnimation(label, levelledupTextScaleAnimationOptions)
                        .OnComplete(onDone);
                else
                    onDone();
            });
    }

    IEnumerator<Wait> Remove(KVR_UIElement notice)
    {
        yield return Wait.Seconds(levelledUpUiDestroyDelay);
        if (notice.Alive())
            Here.Screens?.Destroy(notice);
    }
}
