namespace Duskline.Game;

/// <summary>
/// Tells the player when his progress cannot be opened or was damaged. He would only see that it is gone.
/// </summary>
public sealed class ProgressNotice : Component
{
    /// <summary>A question whose "yes" leaves the game.</summary>
    public AssetRef<Template> locked;
    public AssetRef<Template> damaged;

    protected override void OnEnable() => KVR_GameScreenManager.OnStartScreenFinished += Tell;

    protected override void OnDisable() => KVR_GameScreenManager.OnStartScreenFinished -= Tell;

    void Tell()
    {
        if (Here.Screens is not { } manager)
            return;
        if (PlayerPrefsKVR.IsProgressOutOfReach)
            manager.SpawnPopupWithAssetReference(locked, null, question => question.SetButtons([App.Quit]));
        else if (PlayerPrefsKVR.WasProgressDamaged)
            manager.SpawnPopupWithAssetReference(damaged, null, null);
    }
}
