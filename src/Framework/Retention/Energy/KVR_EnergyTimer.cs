namespace quillmoor.offlinerewards.runtime;

/// <summary>Counts down to the next energy.</summary>
public sealed class KVR_EnergyTimer : Component
{
    public Text? timerText;
    public string fullText = "Full";

    protected override void OnEnable()
    {
        KVR_EnergyManager.OnRechargeTimeUpdated += TimeChanged;
        KVR_EnergyManager.OnEnergyChanged += EnergyChanged;
        UpdateTimerNow();
    }

    protected override void OnDisable()
    {
        KVR_EnergyManager.OnRechargeTimeUpdated -= TimeChanged;
        KVR_EnergyManager.OnEnergyChanged -= EnergyChanged;
    }

    void EnergyChanged(int current, int maximum) => UpdateTimerNow();

    void TimeChanged(TimeSpan left)
    {
        if (left <= TimeSpan.Zero)
            UpdateTimerNow();
        else if (timerText.Alive())
            timerText.Text = FormatTime(left);
    }

    public void UpdateTimerNow()
    {
        if (!timerText.Alive())
            return;
        if (KVR_EnergyManager.Instance.OrNull() is not { } energy)
            timerText.Text = "";
        else if (energy.GetCurrentEnergy() >= energy.GetMaxEnergy())
            timerText.Text = Full(timerText);
        else if (energy.GetTimeToNextEnergy() is var left && left > TimeSpan.Zero)
            timerText.Text = FormatTime(left);
        else
            timerText.Text = "00:00";
    }

    string Full(Text label)
    {
        KVR_UIManager.Localize(label, new("EN_Full", defaultValue: fullText), out var text);
        return text;
    }

    /// <summary>Minutes go beyond 60.</summary>
    public string FormatTime(TimeSpan span) =>
        FormattableString.Invariant($"{(int)span.TotalMinutes:D2}:{span.Seconds:D2}");
}
