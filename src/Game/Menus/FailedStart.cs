namespace Duskline.Game;

/// <summary>
/// Says so when something didn't start that the game can't do without. Else the player would find a menu without a
/// way to play.
/// </summary>
public sealed class FailedStart : Component
{
    /// <summary>A question: its "yes" leaves the game, its "no" starts it anew.</summary>
    public AssetRef<Template> window;

    protected override void OnEnable() => KVR_Bootstrapper.OnInitializationFailedEvent += Tell;

    protected override void OnDisable() => KVR_Bootstrapper.OnInitializationFailedEvent -= Tell;

    void Tell(Exception reason) =>
        Here.Screens?.SpawnPopupWithAssetReference(
            window,
            null,
            question => question.SetButtons([App.Quit, static () => World.Restart(World.SceneName)])
        );
}
