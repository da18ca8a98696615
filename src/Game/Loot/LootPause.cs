namespace Duskline.Game;

/// <summary>
/// Nobody stands at this stop any more: he stays a moment while loot hangs in sight, or nobody could take what the
/// last one dropped. A new player is told to shoot it.
/// </summary>
public sealed class LootPause : Component
{
    public const string Key = "Hint_Loot";

    /// <summary>The word that hangs so many metres over it.</summary>
    public SceneObject? call;
    public float callHeight = 0.7f;

    /// <summary>Seconds for one who knows, and for one who reads the word and tries it.</summary>
    public float longest = 1.5f;
    public float longestLesson = 8;

    /// <summary>Who doesn't want it is told so many times.</summary>
    public int lessons = 3;

    /// <summary>What hides a find from him.</summary>
    public Layers walls;

    readonly List<InGameShootable> finds = [];

    static bool IsAtStop =>
        Here.Game is { IsLevelStarted: true, IsLevelFailed: false } && Here.Player is { isInTrigger: true };

    /// <summary>He goes on when this is over.</summary>
    public static IEnumerator<Wait> Hold()
    {
        if (Here.Game?.Get<LootPause>().OrNull() is not { } pause)
            yield break;
        // The view may come back to him from where the last bullet hit.
        yield return Wait.EndOfFrame;
        yield return Wait.Until(static () => Here.Player?._cameraBrain.OrNull() is not { Settled: < 0 });
        yield return Wait.For(pause.TakeLoot());
    }

    IEnumerator<Wait> TakeLoot()
    {
        int told = PlayerPrefsKVR.GetInt(Key, 0);
        bool isLesson = told < lessons;
        double end = Clock.Now + (isLesson ? longestLesson : longest);
        bool isTold = false;
        try
        {
            while (Clock.Now < end && IsAtStop && Nearest() is { } find)
            {
                isTold = isLesson;
                if (isTold)
                    Call(find);
                yield return Wait.Until(() => !IsWaiting(find) || Clock.Now >= end || !IsAtStop);
                if (!find.Alive() || !find.isShot)
                    continue;
                end = Clock.Now + longest; // there may be more
                if (isTold)
                    told = lessons;
            }
        }
        finally
        {
            // Also when he goes home, and the stop with all that it does is taken away.
            call.OrNull()?.SetActive(false);
        }
        if (isTold)
            PlayerPrefsKVR.SetInt(Key, Math.Min(told + 1, lessons));
    }

    static bool IsWaiting(InGameShootable find) => find.Alive() && find.Object.Active && !find.isShot;

    [LiveOrNull]
    InGameShootable? Nearest()
    {
        if (Here.Player?._mainCamera.OrNull() is not { } eye)
            return null;
        finds.Clear();
        World.FindAll(finds);
        var from = eye.Object.Position;
        return finds
            .Where(find => IsWaiting(find) && IsInSight(eye, find.Object.Position))
            .MinBy(find => Vector3.DistanceSquared(from, find.Object.Position));
    }

    bool IsInSight(Camera eye, Vector3 place)
    {
        var point = eye.WorldToScreen(place);
        return point is { Z: > 0, X: > 0, Y: > 0 }
            && point.X < Screen.Width
            && point.Y < Screen.Height
            && !Physics.Linecast(eye.Object.Position, place, walls, out _, triggers: false);
    }

    void Call(InGameShootable find)
    {
        if (!call.Alive())
            return;
        call.Position = find.Object.Position + Vector3.UnitY * callHeight;
        call.SetActive(true);
    }
}
