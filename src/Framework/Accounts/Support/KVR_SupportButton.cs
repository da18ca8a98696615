namespace quillmoor.support.runtime;

/// <summary>Opens the form by which players write to us, or the screen with their accounts.</summary>
public sealed class KVR_SupportButton : Component
{
    // Without a parent they stand where all windows do.
    public SceneObject? EmailSupportParent;
    public AssetRef<Template> AR_EmailSupport;
    public SceneObject? AccountSupportParent;
    public AssetRef<Template> AR_AccountSupport;

    public void SupportButton() => Open(AR_EmailSupport, EmailSupportParent);

    public void SpawnAccountPopup() => Open(AR_AccountSupport, AccountSupportParent);

    void Open(AssetRef<Template> window, SceneObject? parent) =>
        Here.Screens?.SpawnPopupWithAssetReference(window, parent, null, asker: Object);
}
