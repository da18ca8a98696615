using Duskline.Framework;

namespace quillmoor.gametools.runtime;

/// <summary>Shows a live model in an image for as long as it is open.</summary>
public sealed class KVR_ObjectPreviewUI : Component
{
    public string PreviewName = "";
    public bool AutoPreviewOnEnable = true;
    public RawImage? TargetImage;
    KVR_ObjectPreviewInstance? _currentInstance;

    protected override void OnEnable()
    {
        if (AutoPreviewOnEnable)
            ShowPreview();
    }

    protected override void OnDisable() => ReleasePreview();

    public void ShowPreview(string name)
    {
        PreviewName = name;
        ShowPreview();
    }

    public void ShowPreview()
    {
        if (PreviewName == "")
            return;
        if (!TargetImage.Alive())
        {
            Fail("TargetImage is missing on " + Object.Name);
            return;
        }
        if (KVR_ObjectPreviewManager.Instance.OrNull() is not { } previews)
        {
            Fail("KVR_ObjectPreviewManager Instance is null.");
            return;
        }
        ReleasePreview();
        _currentInstance = previews.CreatePreview(PreviewName);
        if (_currentInstance is null)
        {
            Fail($"Failed to create preview for '{PreviewName}'");
            return;
        }
        TargetImage.Texture = _currentInstance.Texture;
        TargetImage.Enabled = true;
    }

    static void Fail(string why) => DebugKVR.LogError(why, KVR_ObjectPreviewManager.LogCategory);

    public void ReleasePreview()
    {
        if (_currentInstance is not null)
            KVR_ObjectPreviewManager.Instance.OrNull()?.ReleasePreview(_currentInstance);
        _currentInstance = null;
        if (!TargetImage.Alive())
            return;
        TargetImage.Texture = null;
        TargetImage.Enabled = false;
    }

    public void PlayAnimation(string triggerName) => _currentInstance?.PlayAnimation(triggerName);
}
