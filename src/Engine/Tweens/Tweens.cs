namespace Duskline.Engine;

/// <summary>All tweens of the game; calls for those of one target or one number.</summary>
public static class Tweens
{
    /// <summary>How many there are, waiting ones included.</summary>
    public static int Count => World.Current.System<TweenSystem>().Running.Length;

    internal static TweenSystem System => World.Current.System<TweenSystem>();

    public static void KillAll(EngineObject target) => Each(target, static tween => tween.Kill());

    public static void CompleteAll(EngineObject target) => Each(target, static tween => tween.Complete());

    public static void RewindAll(EngineObject target) => Each(target, static tween => tween.Rewind());

    public static void PauseAll(int id) => Each(id, static tween => tween.Pause());

    public static void RewindAll(int id) => Each(id, static tween => tween.Rewind());

    public static void RestartAll(int id) => Each(id, static tween => tween.Restart());

    static void Each(EngineObject target, Action<Tween> call)
    {
        foreach (var tween in System.Running)
            if (tween.target == target || tween.link == target)
                call(tween);
    }

    static void Each(int id, Action<Tween> call)
    {
        foreach (var tween in System.Running)
            if (tween.id == id)
                call(tween);
    }
}
