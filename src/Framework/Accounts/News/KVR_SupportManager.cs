namespace quillmoor.support.runtime;

/// <summary>
/// Reads the news when the game starts. It can tell about a new version, and about a mail that nobody has read,
/// each in a window of its own.
/// </summary>
public sealed class KVR_SupportManager : KVR_MonoInitializableBase
{
    const string Category = "Support";
    const string PreviousVersionKey = "KVR_PreviousVersion";
    const string CurrentVersionKey = "KVR_CurrentVersion";

    /// <summary>The tab with the news: its dot tells of gifts.</summary>
    public string tab = "";

    /// <summary>The window for the list and for one piece of news.</summary>
    public AssetRef<Template> AR_UpdatePopup;
    public KVR_UpdatePopupManager? UpdatePopupManager;

    public static KVR_SupportManager? Instance { get; private set; }

    /// <summary>Something was read or claimed, or has come.</summary>
    public static event Action? NewsChanged;

    internal static void TellNewsChanged() => NewsChanged.Raise();

    public override string Id => "SupportManager";
    public override IReadOnlyList<string> DependsOn => ["RemoteManager", "UIManager"];
    public override bool IsCritical => false;

    [OnReset]
    static void Forget()
    {
        Instance = null;
        NewsChanged = null;
    }

    protected override void OnAwake()
    {
        if (this.IsSpare(Instance))
            return;
        Instance = this;
        Object.SurviveLoads();
        MenuMarks.Ask(tab, () => this.Alive() && KVR_UpdatePopupManager.Load() is { HasGift: true });
    }

    protected override void OnDestroy()
    {
        if (Instance != this)
            return;
        Instance = null;
        KVR_RemoteManager.onRemoteConfigCompleteEvent -= TakeLateNews;
    }

    protected override async Task InitializeStart(CancellationToken cancellation)
    {
        try
        {
            await RunOnMainThread(() => UpdatePopupManager ??= KVR_UpdatePopupManager.Load());
            await RunOnMainThread(GetRemoteNews);
            await RunOnMainThread(NewVersionCheck);
            await RunOnMainThread(CheckNewMails);
            KVR_RemoteManager.onRemoteConfigCompleteEvent -= TakeLateNews;
            KVR_RemoteManager.onRemoteConfigCompleteEvent += TakeLateNews;
            if (IsInitializationStarted)
                InitializeSuccess();
        }
        catch (Exception e)
        {
            DebugKVR.LogError($"Support Manager initialization failed: {e.Message}", Category);
            if (IsInitializationStarted && !IsInitializationCompleted)
                InitializeFailure(e);
        }
    }

    /// <summary>The start-up doesn't wait for a slow server; its news count all the same.</summary>
    void TakeLateNews(IReadOnlyDictionary<string, object?> values)
    {
        if (values.ContainsKey(nameof(KVR_UpdatePopupManager.newsData)))
            GetRemoteNews();
    }

    public void GetRemoteNews()
    {
        if (UpdatePopupManager is { } news)
        {
            if (news.newsData != "") // else nobody serves any
                news.LoadNewsDataFromStoredString();
            TellNewsChanged();
        }
        else
            DebugKVR.LogWarning("UpdatePopupManager is null when trying to load news data", Category);
    }

    public void GetRemoteNews(string value)
    {
        if (UpdatePopupManager is { } news)
        {
            news.LoadNewsDataFromJsonString(value);
            TellNewsChanged();
        }
        else
            DebugKVR.LogWarning("UpdatePopupManager is null when trying to load remote news data", Category);
    }

    public void NewVersionCheck() => Run(NewVersionCheckDelay());

    public void CheckNewMails() => Run(CheckNewMailsDelay());

    IEnumerator<Wait> NewVersionCheckDelay()
    {
        if (UpdatePopupManager is not { } news)
        {
            DebugKVR.LogError("UpdatePopupManager is null in NewVersionCheckDelay", Category);
            yield break;
        }
        if (!news.UpdPopupStart)
            yield break;
        yield return Wait.Seconds(news.UpdatePopupDelay);
        if (!PlayerPrefsKVR.HasKey(PreviousVersionKey))
        {
            PlayerPrefsKVR.SetString(PreviousVersionKey, App.Version);
            yield break;
        }
        if (news.UpdateContent.Newest is not { } newest)
        {
            DebugKVR.LogWarning("No update content available in UpdateContent collection", Category);
            yield break;
        }
        if (
            newest.Version != App.Version
            || IsVersionHigher(App.Version, PlayerPrefsKVR.GetString(PreviousVersionKey, "")) != true
            || PlayerPrefsKVR.GetString(CurrentVersionKey, "") == App.Version
        )
            yield break;
        yield return Wait.Until(static () => KVR_UIManager.Instance.OrNull() is { MayWindowCome: true });
        if (!KVR_UIManager.Instance.Alive())
        {
            DebugKVR.LogError("KVR_UIManager.Instance is null when trying to spawn update popup", Category);
            yield break;
        }
        NewsWindow.Open(
            AR_UpdatePopup,
            news.UpdateContent,
            newest,
            onReady: static () => PlayerPrefsKVR.SetString(CurrentVersionKey, App.Version)
        );
    }

    IEnumerator<Wait> CheckNewMailsDelay()
    {
        if (UpdatePopupManager is not { } news)
        {
            DebugKVR.LogError("UpdatePopupManager is null in CheckNewMailsDelay", Category);
            yield break;
        }
        if (!news.CheckNewMail)
            yield break;
        yield return Wait.Until(() => IsInitializationCompleted);
        if (news.NewMails is not { } mails)
            yield break;
        if (mails.Newest is not { } newest)
        {
            DebugKVR.LogWarning("No mails available in NewMails collection", Category);
            yield break;
        }
        if (newest.IsRead = newest.WasRead)
            yield break;
        yield return Wait.Until(static () => KVR_UIManager.Instance.OrNull() is { MayWindowCome: true });
        if (!KVR_UIManager.Instance.Alive())
        {
            DebugKVR.LogError("KVR_UIManager.Instance is null after wait in CheckNewMailsDelay", Category);
            yield break;
        }
        NewsWindow.Open(AR_UpdatePopup, mails, newest, where: " in CheckNewMailsDelay");
    }

    /// <summary>Null when one of them is no version.</summary>
    static bool? IsVersionHigher(string versionToCheck, string baseVersion)
    {
        var (checkedParts, baseParts) = (versionToCheck.Split('.'), baseVersion.Split('.'));
        for (int i = 0; i < Math.Max(checkedParts.Length, baseParts.Length); i++)
        {
            if (Part(checkedParts, i) is not { } a || Part(baseParts, i) is not { } b)
                return null;
            if (a != b)
                return a > b;
        }
        return false;

        static int? Part(string[] parts, int i) =>
            i >= parts.Length ? 0
            : NumberText.TryInt(parts[i], out int number) ? number
            : null;
    }
}
