namespace quillmoor.bridge;

/// <summary>Sets how many frames a second the game aims at.</summary>
public sealed class KVR_TimeManager : Component
{
    public int TargetFrameRate = 30;

    // Not in Start: by then the player's own settings may be in force already.
    protected override void Awake() => App.TargetFrameRate = TargetFrameRate;
}
