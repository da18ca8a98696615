namespace Duskline.Engine;

/// <summary>All tweens of the game, and calls for those of one target.</summary>
public static class Tweens
{
    /// <summary>How many there are, waiting ones included.</summary>
    public static int Count => World.Current.System<TweenSystem>().Running.Length;

    internal static TweenSystem System => World.Current.System<TweenSystem>();

    public static void KillAll(EngineObject target) => Each(target, static tween => tween.Kill());

    public static void CompleteAll(EngineObject target) => Each(target, static tween => tween.Complete());

    public static void RewindAll(EngineObject target) => Each(target, static tween => tween.Rewind());

    static void Each(EngineObject target, Action<Tween> call)
    {
        foreach (var tween in System.Running)
            if (tween.target == target || tween.link == target)
                call(tween);
    }
}
