namespace Duskline.Game;

/// <summary>
/// Tells the player that his progress is there but cannot be opened. He would take it for lost otherwise.
/// </summary>
public sealed class LockedProgressNotice : Component
{
    /// <summary>A question whose "yes" leaves the game.</summary>
    public AssetRef<Template> notice;

    protected override void OnEnable() => KVR_GameScreenManager.OnStartScreenFinished += Tell;

    protected override void OnDisable() => KVR_GameScreenManager.OnStartScreenFinished -= Tell;

    void Tell()
    {
        if (PlayerPrefsKVR.IsProgressOutOfReach)
            KVR_UIManager
                .Instance.OrNull()
                ?.SpawnPopupWithAssetReference(notice, null, question => question.SetButtons([App.Quit]));
    }
}
