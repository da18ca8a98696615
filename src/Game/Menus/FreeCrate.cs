using quillmoor.chestsytem.runtime;

namespace Duskline.Game;

/// <summary>Opens the chest that headquarters put aside each day, and starts the wait for the next one.</summary>
public sealed class FreeCrate : Component
{
    public KVR_TimerDay timer = null!;
    public KVR_ChestData? chest;

    /// <summary>The chest comes from here.</summary>
    public SceneObject? from;

    public void Open()
    {
        if (
            chest is null
            || KVR_ChestSystemSingleton.Instance.OrNull()?.ChestSystem.OrNull() is not { } chests
        )
            return;
        timer.StartTimer();
        chests.Open(chest, from, null, null);
    }
}
