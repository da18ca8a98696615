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
    bool toldOfProgress;
    bool toldOfUnsaved;

    protected override void OnEnable() => KVR_GameScreenManager.OnStartScreenFinished += Begin;

    protected override void OnDisable() => KVR_GameScreenManager.OnStartScreenFinished -= Begin;

    void Begin()
    {
        hasStarted = true;
        if (Here.Screens is { } manager)
            TellOfProgress(manager);
    }

    void TellOfProgress(KVR_UIManager manager)
    {
        if (PlayerPrefsKVR.IsProgressForeign)
            Show(manager, foreign, Told, ask => ask.SetButtons([App.Quit, StartAnew]));
        else if (PlayerPrefsKVR.IsProgressOutOfReach)
            Show(manager, locked, Told, question => question.SetButtons([App.Quit]));
        else if (PlayerPrefsKVR.WasProgressDamaged)
            Show(manager, damaged, Told, _ => PlayerPrefsKVR.DamageWasTold());
        else
            Told();

        void Told() => toldOfProgress = true;
    }

    /// <summary>One that can't be loaded counts as told: it would be asked for in every frame.</summary>
    static void Show(
        KVR_UIManager manager,
        AssetRef<Template> notice,
        Action told,
        Action<KVR_UIElement>? fill = null
    ) =>
        manager.SpawnPopupWithAssetReference(
            notice,
            null,
            window =>
            {
                told();
                fill.Raise(window);
            },
            asker: manager.Page,
            onBroken: told
        );

    static void StartAnew()
    {
        if (PlayerPrefsKVR.StartAnew())
            World.Restart(World.SceneName);
    }

    /// <summary>
    /// At home, where nothing else is up: in a fight he could do nothing about it. Who has gone into one while the
    /// notice loaded is told when he is back.
    /// </summary>
    protected override void Update()
    {
        // The menu comes before the start screen has gone, and other news may come then.
        bool isUnsavedNews = !toldOfUnsaved && PlayerPrefsKVR.IsSavingRefused;
        if (!hasStarted || toldOfProgress && !isUnsavedNews || Here.Screens is not { MayWindowCome: true } manager)
            return;
        if (toldOfProgress)
            Show(manager, unsaved, () => toldOfUnsaved = true);
        else
            TellOfProgress(manager);
    }
}
