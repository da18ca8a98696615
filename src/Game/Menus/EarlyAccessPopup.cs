using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Emberfront.UI;

/// <summary>A button that tells the player that the game isn't finished, and whom he may tell of mistakes.</summary>
public sealed class EarlyAccessPopup : Component
{
    const string Title = "Early Access Notice";
    const string Words =
        "This game is currently a work in progress. If you encounter any issues or technical bugs, please report "
        + "them to the developers. Thank you for playing!";

    public Button? _button;

    /// <summary>Text 0 is the title, text 1 says the rest.</summary>
    public AssetRef<Template> _popupReference;

    protected override void Start()
    {
        if (_button.Alive())
            _button.OnClick.Add(OnButtonClick);
        else
            Log.Warning(
                "[EarlyAccessPopup] Button reference is missing. Please assign it in the inspector.",
                this
            );
    }

    protected override void OnDestroy()
    {
        if (_button.Alive())
            _button.OnClick.Remove(OnButtonClick);
    }

    public void OnButtonClick()
    {
        if (_popupReference.IsSet)
            Here.Screens?.SpawnPopupWithAssetReference(_popupReference, null, Fill, asker: Object);
        else
            Log.Error("[EarlyAccessPopup] Popup Reference is null or invalid!", this);
    }

    void Fill(KVR_UIElement popup)
    {
        popup.SetTextsAndLocalize(["EA_Title", "EA_Words"], new(defaultValues: [Title, Words]));
        if (popup.TextAt(1) is null)
            Log.Warning(
                "[EarlyAccessPopup] Spawned popup does not have enough text fields (needs at least 2).",
                this
            );
    }
}
