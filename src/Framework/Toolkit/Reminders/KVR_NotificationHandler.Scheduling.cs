using System.Globalization;

namespace Duskline.Framework;

public sealed partial class KVR_NotificationHandler
{
    /// <summary>Of what calls a player back who has left. The others belong to whoever sent them.</summary>
    const string ReturnChannel = "Channel_01";
    const string PlainChannel = "Channel_02";
    const string GroupChannel = "Channel_03";
    const string DailyChannel = "Channel_04";

    const int FirstId = 100_000;
    const int MinutesADay = 24 * 60;

    /// <summary>On the player's own clock, so that evening stays evening when the clocks change.</summary>
    static DateTime Now => World.Clock.GetLocalNow().DateTime;

    /// <summary>So much time from now, whatever the clocks do meanwhile.</summary>
    static DateTime In(TimeSpan time) =>
        TimeZoneInfo.ConvertTime(World.Clock.GetUtcNow() + time, World.Clock.LocalTimeZone).DateTime;

    void RescheduleCancellableNotifications()
    {
        foreach (var reminder in daysAndNotificationsToSend)
            ScheduleNotificationForDay(reminder);
        if (isFirstSession)
            ScheduleFirstSessionNotification();
    }

    void CancelWhatCallsHimBack()
    {
        foreach (var one in Reminders.Waiting.ToArray())
            if (one.Channel == ReturnChannel)
                Reminders.Cancel(one.Id);
        if (NotificationsToCancel.RemoveAll(id => !Reminders.Waiting.Any(one => one.Id == id)) > 0)
            Save();
    }

    void ScheduleNotificationForDay(DaysAndTexts notif) =>
        ScheduleReturn(notif, notif.Day * MinutesADay, notif.Title);

    void ScheduleFirstSessionNotification() =>
        ScheduleReturn(firstSessionNotification, firstSessionNotificationInMinutes, "");

    void ScheduleReturn(DaysAndTexts notif, int minutes, string title)
    {
        if (notif.Texts.Count == 0)
            return;
        var text = notif.Texts[World.Random.Range(0, notif.Texts.Count)];
        if (usenotificationTimeWindow)
            ScheduleNotificationWithinTimeWindow(text, minutes, title);
        else
            ScheduleCancellabeNotificationInMinutes(text, minutes, ReturnChannel, AssignID(), title);
    }

    public void ScheduleDaysLaterInsideWindow(string text, int daysOffset) =>
        ScheduleNotificationWithinTimeWindow(text, daysOffset * MinutesADay);

    void ScheduleNotificationWithinTimeWindow(string text, int minutesFromNow, string title = "") =>
        ScheduleCancellableNotification(
            FirstOf(title, TitleNotification, "Game Title"),
            text,
            IntoWindow(Now.AddMinutes(minutesFromNow)),
            ReturnChannel,
            AssignID()
        );

    /// <summary>Too early waits for the first hour, too late for that of the next day.</summary>
    DateTime IntoWindow(DateTime target)
    {
        if (
            notificationTimeWindow.Split('_') is not [var first, var last, ..]
            || !int.TryParse(first, CultureInfo.InvariantCulture, out int start)
            || !int.TryParse(last, CultureInfo.InvariantCulture, out int end)
        )
            return target;
        var (opens, closes) = (target.Date.AddHours(start), target.Date.AddHours(end));
        return target < opens ? opens
            : target <= closes ? target
            : opens.AddDays(1);
    }

    /// <summary>Nobody can take it back.</summary>
    public void ScheduleNotification(string title, string body, DateTime deliveryTime) =>
        Send(FreeId(), PlainChannel, title, body, deliveryTime);

    public void ScheduleNotificationInMinutes(string body, int minutesFromNow, string title = "") =>
        ScheduleNotification(
            FirstOf(title, TitleNotification),
            body,
            In(TimeSpan.FromMinutes(minutesFromNow))
        );

    void ScheduleCancellabeNotificationInMinutes(
        string body,
        int minutesFromNow,
        string Notification_id,
        int id,
        string title
    ) =>
        ScheduleCancellableNotification(
            FirstOf(title, TitleNotification),
            body,
            In(TimeSpan.FromMinutes(minutesFromNow)),
            Notification_id,
            id
        );

    public void ScheduleTestIn10Seconds(string text) =>
        ScheduleCancellabeNotificationInSeconds(text, 10, ReturnChannel, AssignID());

    void ScheduleCancellabeNotificationInSeconds(
        string body,
        int secondsFromNow,
        string Notification_id,
        int id
    ) =>
        ScheduleCancellableNotification(
            TitleNotification,
            body,
            In(TimeSpan.FromSeconds(secondsFromNow)),
            Notification_id,
            id
        );

    /// <param name="title">What the player reads first.</param>
    /// <param name="body">A text, or a term of the word lists.</param>
    /// <param name="deliveryTime">Local time.</param>
    /// <param name="Notification_id">The channel.</param>
    /// <param name="id">From <see cref="AssignID"/>; free again if nothing is sent.</param>
    void ScheduleCancellableNotification(
        string title,
        string body,
        DateTime deliveryTime,
        string Notification_id,
        int id
    )
    {
        if (Send(id, Notification_id, title, body, deliveryTime))
            Save();
        else
            NotificationsToCancel.Remove(id);
    }

    bool Send(int id, string channel, string title, string body, DateTime at, bool isDaily = false) =>
        notificationsEnabled
        && Reminders.Send(new(id, channel, title, Words.Find(body) ?? body, at, isDaily));

    int AssignID()
    {
        var id = FreeId();
        NotificationsToCancel.Add(id);
        return id;
    }

    int FreeId()
    {
        while (true)
        {
            var id = World.Random.Range(FirstId, int.MaxValue);
            if (!NotificationsToCancel.Contains(id))
                return id;
        }
    }

    static string FirstOf(params ReadOnlySpan<string> texts)
    {
        foreach (var text in texts)
            if (text != "")
                return text;
        return "";
    }
}
