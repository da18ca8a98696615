using Duskline.Framework;

namespace Duskline.Tests.Toolkit;

public sealed class ReminderTests : IDisposable
{
    readonly TestHost game = new();
    KVR_NotificationHandler handler = null!;

    public ReminderTests()
    {
        Reminders.AreAllowed = true;
        Begin();
    }

    public void Dispose() => game.Dispose();

    void Begin()
    {
        game.World.System<ReminderSystem>().ArePossible = true;
        handler = World.New("Reminders").Add<KVR_NotificationHandler>();
        handler.TitleNotification = "Duskline";
        handler.daysAndNotificationsToSend =
        [
            new() { Day = 1, Texts = ["One"] },
            new() { Day = 3, Texts = ["Three"] },
        ];
        game.Frames(1);
        _ = handler.InitializeAsync(default);
    }

    static void Leave() => App.SetFocus(false);

    static void Return() => App.SetFocus(true);

    static string[] Waiting =>
        [.. Reminders.Waiting.Select(one =>
            FormattableString.Invariant($"{one.Title}, {one.At:MM-dd HH:mm}: {one.Text}"))];

    /// <summary>As many numbers are stored as reminders wait.</summary>
    static void Expect(params string[] reminders)
    {
        Assert.Equal(reminders, Waiting);
        Assert.Equal(reminders.Length, PlayerPrefsKVR.GetInt("KVR_NotificationHandler_IDCount", 0));
    }

    /// <summary>The clocks change in the night between the two days.</summary>
    static TimeZoneInfo Changing()
    {
        static TimeZoneInfo.TransitionTime At(int month, int day) =>
            TimeZoneInfo.TransitionTime.CreateFixedDateRule(new(1, 1, 1, 2, 0, 0), month, day);
        var summer = TimeZoneInfo.AdjustmentRule.CreateAdjustmentRule(
            new(2026, 1, 1),
            new(2026, 12, 31),
            TimeSpan.FromHours(1),
            At(1, 6),
            At(7, 6)
        );
        return TimeZoneInfo.CreateCustomTimeZone("Here", TimeSpan.Zero, "Here", "Here", "Here", [summer]);
    }

    [Theory]
    [InlineData("10:00", "01-06 19:00")]
    [InlineData("20:00", "01-06 20:00")]
    [InlineData("21:00", "01-06 21:00")]
    [InlineData("22:30", "01-07 19:00")]
    [InlineData("20:30", "01-06 20:30", true)]
    [InlineData("03:00", "01-06 03:00", false, "at night")]
    public void A_day_after_he_left_an_evening_notice_waits(
        string left,
        string due,
        bool clocksChange = false,
        string window = "19_21"
    )
    {
        if (clocksChange)
            game.Zone = Changing();
        handler.notificationTimeWindow = window;
        handler.daysAndNotificationsToSend.RemoveAt(1);
        game.Pass(TimeSpan.Parse(left) - World.Clock.GetLocalNow().TimeOfDay);
        Leave();
        Assert.Equal([$"Duskline, {due}: One"], Waiting);
    }

    [Fact]
    public void However_often_he_leaves_each_reminder_waits_once()
    {
        handler.firstSessionNotification.Texts = ["First"];
        string[] all =
        [
            "Duskline, 01-06 19:00: One",
            "Duskline, 01-08 19:00: Three",
            "Duskline, 01-05 19:00: First",
        ];
        Leave();
        Expect(all);
        Return();
        Expect();
        Leave();
        Expect(all);

        // Closed, and started again on the fourth day: two of them have been shown.
        game.Restart();
        game.Day(3);
        Begin();
        Expect();
        Leave();
        Expect("Duskline, 01-09 19:00: One", "Duskline, 01-11 19:00: Three");
        Assert.False(PlayerPrefsKVR.HasKey("NotificationID2"));
    }

    [Fact]
    public void Switched_off_or_never_allowed_nothing_is_sent_or_stored()
    {
        handler.enableRepeatingDaily = true;
        handler.SetNotificationsEnabled(true);
        handler.ScheduleNotificationInMinutes("Your chest is open.", 30);
        Assert.Equal(2, Waiting.Length);
        handler.SetNotificationsEnabled(false);
        Leave();
        Expect();

        Return();
        handler.SetNotificationsEnabled(true); // the daily one is back
        Expect("Duskline, 01-05 20:00: Come back and play!");
        Reminders.AreAllowed = false;
        Leave();
        Assert.Single(Waiting);
    }

    [Fact]
    public void A_group_goes_together_and_leaves_the_others()
    {
        handler.ScheduleCancellabeNotification("Chest one", 60, "chests");
        handler.ScheduleCancellabeNotification("Chest two", 120, "chests", "Chests");
        handler.ScheduleCancellabeNotification("Full", 60, "energy");
        Leave();
        Return(); // takes back only what calls him back
        Assert.Equal(
            [
                "Duskline, 01-05 13:00: Chest one",
                "Chests, 01-05 14:00: Chest two",
                "Duskline, 01-05 13:00: Full",
            ],
            Waiting
        );
        handler.CancelANotificationGroup("chests");
        Assert.Equal(["Duskline, 01-05 13:00: Full"], Waiting);
        handler.CancelANotificationGroup("boats");
        game.Log.Expect("No group with the name boats was found");
    }

    [Fact]
    public void After_a_week_without_the_machine_one_of_each_kind_is_shown()
    {
        handler.enableRepeatingDaily = true;
        handler.SetNotificationsEnabled(true);
        Leave();
        game.Day(7);
        var shown = game.World.System<ReminderSystem>().TakeDue();
        Assert.Equal(["Come back and play!", "Three"], shown.Select(one => one.Text));
        Assert.Equal(["Duskline, 01-12 20:00: Come back and play!"], Waiting);
    }
}
