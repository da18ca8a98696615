namespace quillmoor.bridge;

/// <summary>Sets how many frames a second the game aims at.</summary>
public sealed class KVR_TimeManager : Component
{
    public int TargetFrameRate = 30;

    protected override void Start() => App.TargetFrameRate = TargetFrameRate;
}
