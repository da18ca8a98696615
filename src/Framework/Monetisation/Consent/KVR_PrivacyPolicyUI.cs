namespace Duskline.Framework;

/// <summary>A long text to read, and a button that takes it away.</summary>
public sealed class KVR_PrivacyPolicyUI : Component
{
    public Text title = null!;
    public Text body = null!;
    public Button closeButton = null!;

    protected override void Awake() => closeButton.OnClick.Add(Close);

    public void Close()
    {
        closeButton.OnClick.Remove(Close);
        // A window goes as all windows do.
        if (Get<KVR_UIElement>() is { } window)
            window.ForceClose();
        else
            World.Destroy(Object);
    }
}
