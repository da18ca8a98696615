namespace quillmoor.dailyquest.runtime.helpers;

/// <summary>Ends of periods, in UTC, and how much is left of them.</summary>
public static class QuestTimerManager
{
    static DateTime UtcNow => World.Clock.GetUtcNow().UtcDateTime;

    public static DateTime CreateEndTime(float durationInSeconds) => UtcNow.AddSeconds(durationInSeconds);

    public static TimeSpan CalculateTimeLeft(DateTime endTime) =>
        IsTimerExpired(endTime) ? TimeSpan.Zero : endTime - UtcNow;

    public static bool IsTimerExpired(DateTime endTime) => UtcNow >= endTime;

    /// <summary>"07:42:10"; more than a day as whole days, "2D".</summary>
    public static string FormatTimeDisplay(TimeSpan timeLeft, bool showDays)
    {
        if (timeLeft < TimeSpan.Zero)
            timeLeft = TimeSpan.Zero;
        return showDays && timeLeft.TotalHours > 24
            ? FormattableString.Invariant($"{Math.Ceiling(timeLeft.TotalDays)}D")
            : FormattableString.Invariant($"{timeLeft:hh\\:mm\\:ss}");
    }
}
