namespace Duskline.Game;

/// <summary>What a progress bar shows for a checkpoint.</summary>
public sealed class GetSpriteDataForMissions
{
    public Sprite? _MissionIcon;
    public bool _MissionHasIcon;
    public float _MissionIconSize;
}

/// <summary>Counts checkpoints across starts of the game and times the way between them.</summary>
public sealed class CheckPointManager : Component
{
    const string Key = "LevelCheckPointIndex";
    static readonly Vector3 barSize = new(2.5f);

    public float AnimationDelay = 0.3f;
    [State] public int TotalCheckPoints;
    [State] public int CurrentCheckPoint;
    public Template? ProgressBar;
    public SceneObject[] CheckPointParent = [];
    [State] public SceneObject? _progressBarTemp;
    [State] public List<GetSpriteDataForMissions> _spriteDataForMissions = [];
    [State] public List<PlayerTrigger> _Checkpoints = [];
    public SceneEvent<int> CheckPointLevelIndexStartEvent = new();
    public SceneEvent<int> CheckPointLevelIndexCompletedEvent = new();
    [State] public int CachedStartCheckPointIndex;
    [State] public int LevelCheckPointIndex;

    /// <summary>Whole seconds since the last checkpoint.</summary>
    [State] public int levelTimer;
    Routine? _timerCoroutine;

    [LoadHook(When.CodeLoaded)]
    static void GoAlong() => PlayerPrefsKVR.LetTravel(Key);

    protected override void Awake() => LevelCheckPointIndex = PlayerPrefsKVR.GetTravelling(Key);

    public void NewSceneStart()
    {
        PlayerPrefsKVR.SetTravelling(Key, LevelCheckPointIndex);
        CachedStartCheckPointIndex = LevelCheckPointIndex;
        LevelCheckPointIndex++;
        CheckPointExit();
        TotalCheckPoints = GetTotalCheckPoints();
        CurrentCheckPoint = 0;
    }

    public void SceneEnd()
    {
        StopTimer();
        CheckPointLevelIndexCompletedEvent.Raise(LevelCheckPointIndex);
    }

    public void CheckPointEnter()
    {
        CheckPointLevelIndexCompletedEvent.Raise(LevelCheckPointIndex);
        StopTimer();
        LevelCheckPointIndex++;
        Here.Player?.DoSomethingAfterCheckpoint(CheckPointExit);
    }

    /// <summary>The way to the next one begins.</summary>
    public void CheckPointExit()
    {
        CheckPointLevelIndexStartEvent.Raise(LevelCheckPointIndex);
        StartTimer();
    }

    public void StartTimer()
    {
        StopTimer();
        levelTimer = 0;
        _timerCoroutine = Run(CountSeconds());
    }

    public void StopTimer()
    {
        _timerCoroutine?.Stop();
        _timerCoroutine = null;
    }

    IEnumerator<Wait> CountSeconds()
    {
        while (true)
        {
            yield return Wait.Seconds(1);
            levelTimer++;
        }
    }

    public void ResetCheckPoint()
    {
        StopTimer();
        LevelCheckPointIndex = CachedStartCheckPointIndex;
    }

    public void SkipCheckPointIndexFixer()
    {
        StopTimer();
        LevelCheckPointIndex = CachedStartCheckPointIndex + TotalCheckPoints + 1;
    }

    static List<PlayerTrigger> Stops =>
        Here.Game?._enemyLevelManager.OrNull()?._playerTrigger ?? [];

    public int GetTotalCheckPoints()
    {
        _spriteDataForMissions.Clear();
        _Checkpoints.Clear();
        foreach (var stop in Stops)
        {
            if (!stop.Alive() || !stop.CheckPoint)
                continue;
            _Checkpoints.Add(stop);
            _spriteDataForMissions.Add(
                new()
                {
                    _MissionIcon = stop._checkPointMissionIcon,
                    _MissionHasIcon = stop._checkPointMissionIcon is not null,
                    _MissionIconSize = stop._checkPointMissionIconSize,
                }
            );
        }
        return _Checkpoints.Count;
    }

    public int GetCurrentTriggerIndexFromCheckPoint(PlayerTrigger stop) => Stops.IndexOf(stop);

    /// <summary>Puts the soldier at a checkpoint, as if everything before it were done.</summary>
    public void ForcePlayerToCheckPoint(int triggerIndex)
    {
        if (
            triggerIndex < 0
            || triggerIndex >= _Checkpoints.Count
            || Here.Player is not { } player
        )
            return;
        var checkpoint = _Checkpoints[triggerIndex];
        int place = GetCurrentTriggerIndexFromCheckPoint(checkpoint);
        for (int i = place - 1; i >= 0; i--)
        {
            var passed = Stops[i];
            passed.Enemies = [];
            foreach (var enemy in passed.DeadList)
                if (enemy.Alive())
                    enemy.Object.SetActive(false);
            passed.DeadList.Clear();
            passed.Object.SetActive(false);
        }
        player._playerTriggerIndex = place;
        player.ForceToCheckPoint(checkpoint.Object.Position);
    }

    public void CreateProgressBar(SceneObject ParentPlace, Sprite? MissionIcon) =>
        Run(ShowProgressBar(ParentPlace));

    public void CreateProgressBarWithIndex(int index, Sprite? MissionIcon) =>
        CreateProgressBar(CheckPointParent[index], MissionIcon);

    /// <summary>For a scene's wiring, which hands over one value.</summary>
    public void ShowProgress(int place) => CreateProgressBarWithIndex(place, null);

    IEnumerator<Wait> ShowProgressBar(SceneObject place)
    {
        World.Destroy(_progressBarTemp);
        _progressBarTemp = null;
        if (ProgressBar is null)
            yield break;
        _progressBarTemp = World.Clone(ProgressBar, place);
        _progressBarTemp.LocalPosition = default;
        _progressBarTemp.LocalScale = barSize;
        yield return Wait.Seconds(AnimationDelay);
    }
}
