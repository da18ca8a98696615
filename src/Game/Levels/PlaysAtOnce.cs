namespace Duskline.Game;

/// <summary>For work on levels: play begins without menu and screens.</summary>
public sealed class PlaysAtOnce : Component
{
    /// <summary>
    /// Seconds at a stop until somebody who only looks leans out: by then everybody has come.
    /// </summary>
    const float LooksRound = 6;
    static string? wantedSegment;
    static bool leansOut;

    [OnReset]
    static void Forget() => (wantedSegment, leansOut) = (null, false);

    /// <summary>
    /// The next scene of this kind plays this segment, from just before one of its stops; 0 is the first.
    /// </summary>
    public static void From(string segment, int stop, bool leanOut = false)
    {
        (wantedSegment, leansOut) = (segment, leanOut);
        PlayerPrefsKVR.SetInt(PlayerManager.LastStopKey, stop == 0 ? 0 : stop + 1);
    }

    protected override void Awake()
    {
        if (wantedSegment is { } segment)
            World.Find<EnvironmentManager>()!.levelList =
            [
                new() { ID = segment, EnvironmentPrefabRef = new(segment) },
            ];
    }

    protected override void Start() => Run(Begin());

    IEnumerator<Wait> Begin()
    {
        yield return Wait.Until(static () => Here.Game is { enemyLevelManagerAssigned: true });
        Here.Player?.PlaceCharacter();
        Here.Game?.Play();
        if (!leansOut)
            yield break;
        yield return Wait.Until(static () => Here.Player is { isInTrigger: true });
        yield return Wait.Seconds(LooksRound);
        Here.Player?.SetPressing(true);
    }
}
