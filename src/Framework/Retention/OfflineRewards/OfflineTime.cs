namespace quillmoor.offlinerewards.runtime;

/// <summary>Times as the field post shows them.</summary>
static class OfflineTime
{
    public const string Unknown = "--:--";

    /// <summary>"02:05:00", and "59:59" below an hour.</summary>
    public static string Format(TimeSpan time) =>
        time.TotalHours >= 1
            ? FormattableString.Invariant($"{(int)time.TotalHours:00}:{time.Minutes:00}:{time.Seconds:00}")
            : FormattableString.Invariant($"{time.Minutes:00}:{time.Seconds:00}");
}
