using quillmoor.chestsytem.runtime;

namespace Duskline.Game;

/// <summary>Opens the chest that headquarters put aside each day, and starts the wait for the next one.</summary>
public sealed class FreeCrate : Component
{
    /// <summary>Under which its timers keep their time.</summary>
    const string Key = "Free Crate";

    public KVR_TimerDay timer = null!;
    public KVR_ChestData? chest;

    /// <summary>The chest comes from here.</summary>
    public SceneObject? from;

    [LoadHook(When.BeforeFirstScene)]
    static void Remind() => MenuMarks.Ask("M_Shop", static () => !KVR_TimerDay.IsLocked(Key));

    public void Open()
    {
        if (
            chest is null
            || KVR_ChestSystemSingleton.Instance.OrNull()?.ChestSystem.OrNull() is not { } chests
        )
            return;
        chests.OpenOwned(chest, from, leave: timer.StartTimer);
    }
}
