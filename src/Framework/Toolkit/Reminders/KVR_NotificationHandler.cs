namespace Duskline.Framework;

/// <summary>
/// Reminds a player who stays away, in the evening and only if he wants it. Leaving schedules the reminders,
/// coming back takes them back.
/// </summary>
[Order(-1)]
public sealed partial class KVR_NotificationHandler : KVR_MonoInitializableBase
{
    const string CountKey = "KVR_NotificationHandler_IDCount";
    const string IdKey = "NotificationID";
    const string FirstSessionKey = "KVR_NotificationHandler_isFirstSession";
    const string SwitchKey = "KVR_Settings_Notifications";
    const string kPref_DailyScheduled = "KVR_DailyScheduled";
    const string kPref_DailyId = "KVR_DailyId";

    public string TitleNotification = "Game Title";

    /// <summary>Moves reminders into the hours of <see cref="notificationTimeWindow"/>.</summary>
    public bool usenotificationTimeWindow = true;

    /// <summary>The first and the last hour. Anything else than two numbers is no window.</summary>
    public string notificationTimeWindow = "19_21";

    public List<DaysAndTexts> daysAndNotificationsToSend = [];

    /// <summary>Comes once, after the first session in which something was sent. Only its texts count.</summary>
    public DaysAndTexts firstSessionNotification = new();
    public int firstSessionNotificationInMinutes = 120;

    [State] public bool isFirstSession = true;

    /// <summary>The player's switch.</summary>
    [State] public bool notificationsEnabled = true;

    /// <summary>One more each day, whether he plays or not.</summary>
    public bool enableRepeatingDaily;
    public int dailyHour = 20;
    public int dailyMinute;
    public string dailyGroupName = "daily";

    /// <summary>Empty: that of all reminders.</summary>
    public string dailyTitle = "";

    public string dailyBody = "Come back and play!";

    /// <summary>For makers: when the daily one comes next.</summary>
    [State] public string _dailyNextFirePreview = "-";

    /// <summary>Sent and not shown yet, in the order in which they were sent.</summary>
    [State] public List<int> NotificationsToCancel = [];

    [State] public List<CancelableNotificationGroup> CancelableNotificationGroups = [];

    bool isLoaded;

    public static KVR_NotificationHandler? Instance { get; private set; }

    public override string Id => "NotificationHandler";

    [OnReset]
    static void Forget() => Instance = null;

    protected override void OnAwake()
    {
        if (!this.IsSpare(Instance))
            Instance = this;
    }

    protected override Task InitializeStart(CancellationToken cancellation)
    {
        Load();
        RequestAuthorization();
        EnsureDailyScheduledIfEnabled();
        UpdateDailyPreview();
        InitializeSuccess();
        return Task.CompletedTask;
    }

    protected override void OnFocus(bool focused)
    {
        Load();
        if (focused)
        {
            Reminders.ClearShown();
            CancelWhatCallsHimBack();
        }
        else
            RescheduleCancellableNotifications();
    }

    /// <summary>Each start is a return, too. Later all that changes is stored at once.</summary>
    void Load()
    {
        if (isLoaded)
            return;
        isLoaded = true;
        NotificationsToCancel.Clear();
        var count = PlayerPrefsKVR.GetInt(CountKey, 0);
        for (var i = 0; i < count; i++)
            if (PlayerPrefsKVR.HasKey(IdKey + i))
                NotificationsToCancel.Add(PlayerPrefsKVR.GetInt(IdKey + i, 0));
        isFirstSession = PlayerPrefsKVR.GetInt(FirstSessionKey, 1) == 1;
        notificationsEnabled = PlayerPrefsKVR.GetInt(SwitchKey, 1) == 1;
        Reminders.ClearShown();
        CancelWhatCallsHimBack();
    }

    /// <summary>The first session is over with the first reminder that is stored, but this one goes on.</summary>
    void Save() =>
        PlayerPrefsKVR.Together(() =>
        {
            var count = NotificationsToCancel.Count;
            var old = PlayerPrefsKVR.GetInt(CountKey, 0);
            for (var i = 0; i < count; i++)
                PlayerPrefsKVR.SetInt(IdKey + i, NotificationsToCancel[i]);
            for (var i = count; i < old; i++)
                PlayerPrefsKVR.DeleteKey(IdKey + i);
            PlayerPrefsKVR.SetInt(CountKey, count);
            PlayerPrefsKVR.SetInt(FirstSessionKey, 0);
        });

    /// <summary>
    /// Without the player's word nothing is sent, and the settings say so. <see cref="ReminderQuestion"/> asks him.
    /// </summary>
    void RequestAuthorization()
    {
        if (!Reminders.AreAllowed)
            SwitchInSettings(false);
    }

    /// <summary>As the player would, so that the panel shows it.</summary>
    internal static void SwitchInSettings(bool on) =>
        Here.Screens?.settingsManager.ShownPanel?.Switch("Notifications", on);

    /// <summary>Off takes back all that waits.</summary>
    public void SetNotificationsEnabled(bool value)
    {
        notificationsEnabled = value;
        PlayerPrefsKVR.SetInt(SwitchKey, value ? 1 : 0);
        if (!value)
            CancelAll();
        // Earlier the settings only bring into force what is stored, and that is "on" for who was never asked.
        else if (IsInitializationCompleted)
        {
            Reminders.AreAllowed = true;
            EnsureDailyScheduledIfEnabled();
        }
    }
}
