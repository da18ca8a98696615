namespace Duskline.Game;

/// <summary>
/// Tells the player when his progress cannot be opened, was damaged or is not saved. He would only see that it is
/// gone.
/// </summary>
public sealed class ProgressNotice : Component
{
    /// <summary>A question whose "yes" leaves the game.</summary>
    public AssetRef<Template> locked;

    /// <summary>The same; its "no" puts the progress aside and makes him a new player.</summary>
    public AssetRef<Template> foreign;
    public AssetRef<Template> damaged;
    public AssetRef<Template> unsaved;
    bool hasStarted;
    bool toldOfUnsaved;

    protected override void OnEnable() => KVR_GameScreenManager.OnStartScreenFinished += Tell;

    protected override void OnDisable() => KVR_GameScreenManager.OnStartScreenFinished -= Tell;

    void Tell()
    {
        hasStarted = true;
        if (Here.Screens is not { } manager)
            return;
        if (PlayerPrefsKVR.IsProgressForeign)
            manager.SpawnPopupWithAssetReference(foreign, null, ask => ask.SetButtons([App.Quit, StartAnew]));
        else if (PlayerPrefsKVR.IsProgressOutOfReach)
            manager.SpawnPopupWithAssetReference(locked, null, question => question.SetButtons([App.Quit]));
        else if (PlayerPrefsKVR.WasProgressDamaged)
            manager.SpawnPopupWithAssetReference(damaged, null, _ => PlayerPrefsKVR.DamageWasTold());
    }

    static void StartAnew()
    {
        if (PlayerPrefsKVR.StartAnew())
            World.Restart(World.SceneName);
    }

    /// <summary>At home, where nothing else is up: in a fight he could do nothing about it.</summary>
    protected override void Update()
    {
        // The menu comes before the start screen has gone, and other news may come then.
        if (
            !hasStarted
            || toldOfUnsaved
            || !PlayerPrefsKVR.IsSavingRefused
            || Here.Screens is not { MayWindowCome: true } manager
        )
            return;
        toldOfUnsaved = true;
        manager.SpawnPopupWithAssetReference(unsaved, null, null);
    }
}
