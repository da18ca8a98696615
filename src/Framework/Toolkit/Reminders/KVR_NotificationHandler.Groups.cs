namespace Duskline.Framework;

public sealed partial class KVR_NotificationHandler
{
    /// <summary>One of several that <see cref="CancelANotificationGroup"/> takes back together.</summary>
    public void ScheduleCancellabeNotification(
        string body,
        int minutesFromNow,
        string group,
        string title = ""
    ) =>
        ScheduleCancellabeNotificationInMinutes(body, minutesFromNow, GroupChannel, AssignIDIn(group), title);

    int AssignIDIn(string groupName)
    {
        var id = AssignID();
        var at = CancelableNotificationGroups.FindIndex(known => known.GroupName == groupName);
        if (at < 0)
            CancelableNotificationGroups.Add(new() { GroupName = groupName, IDs = [id] });
        else
        {
            var group = CancelableNotificationGroups[at];
            (group.IDs ??= []).Add(id);
            CancelableNotificationGroups[at] = group;
        }
        return id;
    }

    public CancelableNotificationGroup? FindGroup(string groupName)
    {
        foreach (var group in CancelableNotificationGroups)
            if (group.GroupName == groupName)
                return group;
        return null;
    }

    public void CancelANotificationGroup(string groupName)
    {
        if (FindGroup(groupName) is not { } group)
        {
            Log.Error($"No group with the name {groupName} was found");
            return;
        }
        Reminders.ClearShown();
        foreach (var id in group.IDs ?? [])
            Reminders.Cancel(id);
    }

    public void CancelScheduledNotifications()
    {
        Reminders.ClearShown();
        foreach (var id in NotificationsToCancel)
            Reminders.Cancel(id);
    }

    /// <summary>Also those that nobody could take back one by one.</summary>
    void CancelAll()
    {
        foreach (var one in Reminders.Waiting.ToArray())
            Reminders.Cancel(one.Id);
        PlayerPrefsKVR.DeleteKey(kPref_DailyScheduled);
        if (NotificationsToCancel.Count == 0)
            return;
        NotificationsToCancel.Clear();
        Save();
    }

    /// <summary>Handed over once; from then on it comes each day by itself.</summary>
    void EnsureDailyScheduledIfEnabled()
    {
        if (
            !enableRepeatingDaily
            || !notificationsEnabled
            || PlayerPrefsKVR.GetInt(kPref_DailyScheduled, 0) == 1
        )
            return;
        var id = AssignIDIn(dailyGroupName);
        var title = FirstOf(dailyTitle, TitleNotification, "Game Title");
        var body = FirstOf(dailyBody, "Come back and play!");
        if (!Send(id, DailyChannel, title, body, NextDaily, isDaily: true))
        {
            NotificationsToCancel.Remove(id);
            return;
        }
        Save();
        PlayerPrefsKVR.SetInt(kPref_DailyScheduled, 1);
        PlayerPrefsKVR.SetInt(kPref_DailyId, id);
    }

    DateTime NextDaily
    {
        get
        {
            var today = Now.Date.AddHours(dailyHour).AddMinutes(dailyMinute);
            return Now <= today ? today : today.AddDays(1);
        }
    }

    void UpdateDailyPreview() =>
        _dailyNextFirePreview = enableRepeatingDaily ? $"{NextDaily:yyyy-MM-dd HH:mm}" : "(disabled)";
}
