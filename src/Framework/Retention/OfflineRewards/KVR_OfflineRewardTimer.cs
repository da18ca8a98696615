namespace quillmoor.offlinerewards.runtime;

/// <summary>Writes, each second, how long the field post or the energy still takes.</summary>
public sealed class KVR_OfflineRewardTimer : Component
{
    public Text? timerText;

    /// <summary>Off: how long it has piled up.</summary>
    public bool showTimeToCap = true;
    public bool useEnergyMode;

    /// <summary>Off: until the next one.</summary>
    public bool showTimeToFullEnergy;

    protected override void OnEnable() => Later(nameof(UpdateTimer), 0, UpdateTimer, every: 1);

    protected override void OnDisable() => CancelLater(nameof(UpdateTimer));

    public void UpdateTimer()
    {
        if (useEnergyMode)
            UpdateEnergyTimer();
        else if (timerText.Alive())
            timerText.Text = KVR_OfflineRewardManager.Instance.OrNull() is { } manager
                ? FormatTime(showTimeToCap ? manager.GetTimeUntilCap() : manager.GetElapsedTime())
                : OfflineTime.Unknown;
    }

    public void UpdateEnergyTimer()
    {
        if (timerText.Alive())
            timerText.Text = KVR_EnergyManager.Instance.OrNull() is { } energy
                ? FormatTime(
                    showTimeToFullEnergy ? energy.GetTimeToFullEnergy() : energy.GetTimeToNextEnergy()
                )
                : OfflineTime.Unknown;
    }

    public static string FormatTime(TimeSpan timeSpan) => OfflineTime.Format(timeSpan);
}
