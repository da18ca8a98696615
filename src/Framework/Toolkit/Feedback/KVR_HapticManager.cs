namespace Duskline.Framework;

/// <summary>Lets the player feel clicks and hits in his gamepad.</summary>
public class KVR_HapticManager : KVR_MonoInitializableBase
{
    const string Category = "Haptic";

    // Full strength is tiring, and the game vibrates often.
    const float Softer = 0.65f;

    /// <summary>The player's own switch.</summary>
    public bool hapticsEnabled = true;

    /// <summary>Ready before the start-up has come to this step.</summary>
    public bool initializeOnAwake;

    [State]
    public bool isInitialized;

    public static KVR_HapticManager? Instance { get; private set; }

    public override string Id => "HapticManager";

    [OnReset]
    static void Forget() => Instance = null;

    protected override void OnAwake()
    {
        if (this.IsSpare(Instance))
            return;
        Instance = this;
        isInitialized = initializeOnAwake;
        if (initializeOnAwake)
            DebugKVR.Log("Haptic system initialized on Awake", Category);
    }

    protected override Task InitializeStart(CancellationToken cancellation)
    {
        isInitialized = true;
        DebugKVR.Log("Haptic system initialized", Category);
        InitializeSuccess();
        return Task.CompletedTask;
    }

    /// <summary>Always: a gamepad may be plugged in at any time.</summary>
    public bool IsHapticSupported() => true;

    bool CanPlay => hapticsEnabled && isInitialized && Vibration.HasVibrator;

    public void PlayHaptic(HapticType hapticType, float intensity)
    {
        if (!CanPlay)
            return;
        intensity = Math.Clamp(intensity, 0, 1);
        Vibration.Play(
            GetVibrationPattern(hapticType, intensity),
            GetRumbleIntensity(hapticType, intensity, lowMotor: true),
            GetRumbleIntensity(hapticType, intensity, lowMotor: false)
        );
    }

    /// <summary>By number, for content. Unknown numbers do nothing.</summary>
    public void HapticPresets(int preset)
    {
        if (Enum.IsDefined((HapticType)preset))
            PlayHaptic((HapticType)preset, 1);
    }

    public void HapticPlay() => PlayHaptic(HapticType.Medium, 1);

    /// <summary>Only the strength counts.</summary>
    public void HapticSimple(float amplitude, float frequency, float duration) =>
        PlayHaptic(HapticType.Medium, amplitude);

    /// <summary>The stronger, the heavier; the frequency does not count.</summary>
    public void PlayEmphasis(float amplitude, float frequency) =>
        PlayHaptic(
            amplitude > 0.7f ? HapticType.Heavy
                : amplitude > 0.4f ? HapticType.Medium
                : HapticType.Light,
            amplitude
        );

    /// <summary>One pulse of this many milliseconds.</summary>
    public void PlayVibration(long duration) => PlayCustomPattern([0, duration], 1);

    /// <summary>
    /// Milliseconds to wait, to shake, to rest and so on. A lower intensity makes it shorter, too.
    /// </summary>
    public void PlayCustomPattern(long[]? pattern, float intensity)
    {
        if (!CanPlay || pattern is not { Length: > 0 })
            return;
        intensity = Math.Clamp(intensity, 0, 1);
        Vibration.Play(Array.ConvertAll(pattern, time => (long)(time * intensity)), intensity, intensity);
    }

    /// <summary>Stops what plays, also while vibration is switched off.</summary>
    public void HapticStop() => Vibration.Cancel();

    public void SetHapticStatus(bool value) => hapticsEnabled = value;

    public static long[] GetVibrationPattern(HapticType hapticType, float intensity)
    {
        var s = intensity * Softer;
        long Time(float milliseconds) => (long)(milliseconds * s);
        return hapticType switch
        {
            HapticType.Light => [0, Time(30)],
            HapticType.Medium => [0, Time(80)],
            HapticType.Heavy => [0, Time(150)],
            HapticType.Rigid => [0, Time(20), 10, Time(20)],
            HapticType.Soft => [0, Time(60), Time(40), Time(60)],
            HapticType.Selection => [0, Time(25)],
            HapticType.Success => [0, Time(40), Time(30), Time(40)],
            HapticType.Warning => [0, Time(80), Time(40), Time(80)],
            HapticType.Failure => [0, Time(150), Time(80), Time(150), Time(80), Time(150)],
            HapticType.LongPress => [0, Time(200), Time(100), Time(200)],
            _ => [0, Time(100)],
        };
    }

    /// <summary>A strength for each part of a pattern, 0 to 255, for motors that take one; 0 is rest.</summary>
    public static int[] GetAmplitudes(HapticType hapticType, float intensity) =>
        GetCustomAmplitudes(GetVibrationPattern(hapticType, intensity).Length, intensity);

    public static int[] GetCustomAmplitudes(int length, float intensity)
    {
        var amplitudes = new int[length];
        for (var i = 1; i < length; i += 2)
            amplitudes[i] = (int)(intensity * 255 * Softer);
        return amplitudes;
    }

    /// <summary>How hard the heavy (low) and the light motor shake, 0 to 1.</summary>
    public static float GetRumbleIntensity(HapticType type, float intensity, bool lowMotor)
    {
        var (low, high) = type switch
        {
            HapticType.Light => (0.2f, 0.4f),
            HapticType.Medium => (0.4f, 0.6f),
            HapticType.Heavy => (0.7f, 0.9f),
            HapticType.Rigid => (0.9f, 0.3f),
            HapticType.Soft => (0.3f, 0.5f),
            HapticType.Success => (0.5f, 0.7f),
            HapticType.Warning => (0.6f, 0.8f),
            HapticType.Failure => (0.8f, 0.9f),
            HapticType.LongPress => (0.6f, 0.6f),
            _ => (0.5f, 0.8f),
        };
        return (lowMotor ? low : high) * intensity;
    }
}
