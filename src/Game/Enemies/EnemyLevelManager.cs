namespace Duskline.Game;

/// <summary>
/// One segment's register: its stops in the order of the way, and everybody who lives in it.
/// </summary>
public sealed class EnemyLevelManager : Component
{
    [State] public List<PlayerTrigger> _playerTrigger = [];
    public List<EnemyGroupCheck> _enemyGroupChecks = [];
    [State] public List<EnemyController> _allEnemyList = [];
    [State] public List<EnemyController> _allFriendlyList = [];
    [State] public List<HostageController> _allHostagesList = [];

    /// <summary>A last bullet in slow flight ends the level, so many seconds after it hit.</summary>
    public bool AfterLastBulletCompleteLevel;
    public float _AfterLastBulletCompleteLevelDelay = 1;

    /// <summary>Groups that have fallen so far.</summary>
    [State] public int currentGroup;
    public SceneEvent<int> GroupChangedEvent = new();

    static PlayerManager? Player => Here.Player;

    protected override void Awake() => SyncPlayerTriggersAndIds();

    /// <summary>Finds the stops and numbers them from 1.</summary>
    public void SyncPlayerTriggersAndIds()
    {
        _playerTrigger.Clear();
        Object.GetAllInChildren(_playerTrigger);
        for (int i = 0; i < _playerTrigger.Count; i++)
            _playerTrigger[i].Id = $"{i + 1}";
    }

    public void UpdateAllIds() => SyncPlayerTriggersAndIds();

    public PlayerTrigger? GetLastChestTrigger() =>
        _playerTrigger.FindLast(static stop => stop.Alive() && stop.Chest);

    public bool IsLastChestTrigger(PlayerTrigger? stop) => stop.Alive() && stop == GetLastChestTrigger();

    public void AddEnemy(EnemyController enemy) => _allEnemyList.Add(enemy);

    public void AddFriendly(EnemyController ally) => _allFriendlyList.Add(ally);

    public void AddHostage(HostageController hostage) => _allHostagesList.Add(hostage);

    /// <summary>
    /// How many are left to fight, and one of them. Those at stops that he didn't pass today don't count, nor who only
    /// wants to get away.
    /// </summary>
    internal int CountFighters(out EnemyController? last)
    {
        int count = 0;
        last = null;
        foreach (var enemy in _allEnemyList)
        {
            if (!enemy.Alive() || enemy.Root.Parent.OrNull() is { Active: false } || !IsAwaited(enemy))
                continue;
            last = enemy;
            count++;
        }
        return count;
    }

    internal bool AreLast(EnemyController one, EnemyController other) =>
        CountFighters(out _) == 2 && IsAwaited(one) && IsAwaited(other);

    /// <summary>A stop waits for his death.</summary>
    bool IsAwaited(EnemyController enemy)
    {
        foreach (var stop in _playerTrigger)
            if (stop.Alive() && stop.DeadList.Contains(enemy))
                return true;
        return false;
    }

    public void RemoveFriendly(EnemyController ally) => _allFriendlyList.Remove(ally);

    public void RemoveHostage(HostageController hostage) => _allHostagesList.Remove(hostage);

    public void RemoveEnemy(EnemyController enemy)
    {
        _allEnemyList.Remove(enemy);
        CheckLevelProgress();
    }

    /// <summary>Groups fall in their order: a later one waits for those before it.</summary>
    void CheckLevelProgress()
    {
        foreach (var group in _enemyGroupChecks)
        {
            // Who was taken away without a death counts as fallen, or his group would never be through.
            int fallen = group._EnemyGroup.RemoveAll(static enemy => !enemy.Alive() || enemy._isDead);
            if (group._EnemyGroup.Count > 0)
                return;
            if (fallen == 0)
                continue;
            currentGroup++;
            GroupChangedEvent.Raise(currentGroup);
            group.AllGroupDead.Raise();
            if (Object.Active)
                Run(DelayGroupEventFire(group));
        }
    }

    IEnumerator<Wait> DelayGroupEventFire(EnemyGroupCheck group)
    {
        yield return Wait.Seconds(group.DelayEventTime);
        group.AllGroupDeadLate.Raise();
        if (group.GoNextPoint)
            Player.OrNull()?.GoNextPoint();
        if (group.OutOfSlowMotion)
            Player.OrNull()?.OutFromSlowMotion();
        if (group.MissionDone)
            Here.Game?.LevelCompleted();
    }

    /// <summary>−1 gives everybody back his own.</summary>
    public void SetOutlineWidths(float width)
    {
        foreach (var enemy in _allEnemyList)
            enemy.OrNull()?.SetOutlineWidth(width);
        foreach (var hostage in _allHostagesList)
            hostage.OrNull()?.SetOutlineWidth(width);
        foreach (var ally in _allFriendlyList)
            ally.OrNull()?.SetOutlineWidth(width);
    }

    public void SetManualTargetDamageMultipliar(float value)
    {
        foreach (var enemy in _allEnemyList)
            enemy.OrNull()?.SetManualTargetDamageMultipliar(value);
        foreach (var ally in _allFriendlyList)
            ally.OrNull()?.SetManualTargetDamageMultipliar(value);
    }
}
