namespace Duskline.Game;

/// <summary>Who still has to die, and what follows when nobody is left.</summary>
public sealed partial class PlayerTrigger
{
    /// <summary>Long enough to see the last one fall.</summary>
    const float ClearedPause = 0.5f;

    /// <summary>He rests at a stop that was cleared before he came.</summary>
    const float EarlyClearedPause = 1;
    bool walksOnByItself;

    /// <summary>Notes the authored enemies and listens for their deaths.</summary>
    public void CheckEnemiesDeadRegister()
    {
        if (!EnemyDeadCheck)
            return;
        foreach (var enemy in Enemies)
        {
            if (!enemy.Alive())
                continue;
            if (!DeadList.Contains(enemy))
                DeadList.Add(enemy);
            ListenForDeath(enemy);
        }
    }

    void ListenForDeath(EnemyController enemy) =>
        enemy.EnemyDeadEvent.Add(() =>
        {
            DeadList.Remove(enemy);
            CheckDeadList();
        });

    /// <summary>Sends the soldier on if nobody is left.</summary>
    public void CheckDeadList()
    {
        foreach (var enemy in DeadList)
            if (
                enemy.Alive()
                && !(enemy._isDead && enemy._health.OrNull() is { isDead: true, CurrentHealth: <= 0 })
            )
                return;
        Run(CheckDeadListLate());
    }

    /// <summary>This stop and all before it are cleared.</summary>
    public bool CheckPreviousTriggerEnemyDead()
    {
        if (!TryEnsureEnemyLevelManagerAssigned())
            return DeadList.Count == 0;
        foreach (var stop in enemyLevelManager!._playerTrigger)
        {
            if (stop.Alive() && stop.DeadList.Count > 0)
                return false;
            if (stop == this)
                break;
        }
        return true;
    }

    IEnumerator<Wait> CheckDeadListLate()
    {
        AllEnemiesDeadEvent.Raise();
        if (Player.OrNull() is not { } player || !TryEnsureEnemyLevelManagerAssigned())
            yield break;
        var road = enemyLevelManager!;
        if (MissionCheck)
        {
            if (!CheckPreviousTriggerEnemyDead())
                yield break;
            yield return Wait.Seconds(ClearedPause);
            PlayerExit();
            player.GoNextPoint();
            yield break;
        }
        var stops = road._playerTrigger;
        bool isLast = stops.Count > 0 && stops[^1] == this;
        if (road._allEnemyList.Count == 0 || player.isLastBulletFired)
        {
            // Everybody fell before he came: nothing else would ever send him on.
            if (
                player.CurrentPlayerTrigger == this
                && IsPlayerEnter
                && IsPlayerExit
                && !isLast
                && !walksOnByItself
            )
            {
                walksOnByItself = true;
                yield return Wait.Until(() => player.isInTrigger);
                yield return Wait.Seconds(EarlyClearedPause);
                PlayerExit();
                player.GoNextPoint();
            }
            yield break;
        }
        yield return Wait.Seconds(ClearedPause);
        yield return Wait.Seconds(MoveDelay);
        PlayerExit();
        if (stops.IndexOf(this) == player._playerTriggerIndex)
        {
            // Cleared before he is here: look again when he comes.
            if (CheckPoint)
                player.DoSomethingAfterCheckpoint(CheckDeadList);
            else
                OnPlayerTriggerEnter.Add(CheckDeadList);
        }
        if (isLast)
            player.LevelCompleted();
        else
            player.GoNextPoint();
    }

    /// <summary>For jumping to a later stop.</summary>
    public void KillAllEnemiesInEnemiesList()
    {
        foreach (var enemy in Enemies)
            if (enemy.OrNull()?._health.OrNull() is { } health)
                enemy.GetDamage(default, default, health.LethalDamage());
        foreach (var enemy in DeadList)
            if (enemy.Alive())
                enemy.Object.SetActive(false);
        DeadList.Clear();
    }
}
