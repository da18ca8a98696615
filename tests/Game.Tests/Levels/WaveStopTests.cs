using Duskline.Framework;

namespace Duskline.Game.Tests.Levels;

public class WaveStopTests
{
    [Fact]
    public void Waves_come_then_their_leader_then_the_chest()
    {
        using var game = new TestHost();
        var soldier = game.StandAt("yard_1", 2);
        var stop = soldier.CurrentPlayerTrigger!;
        var spawner = KVR_EnemySpawner.Instance!;
        var leader = stop.Enemies[0];
        var told = new List<string>();
        spawner.OnWaveStarted += (wave, waves) => told.Add($"{wave}/{waves}");
        spawner.OnAllEnemiesDead += () => told.Add($"{stop.SpawnedEnemyList.Count} came");

        game.Until(
            () =>
            {
                foreach (var enemy in stop.DeadList.ToArray())
                    if (enemy != leader && enemy.Object.Active)
                        enemy.GetDamage(default, default, enemy._health!.LethalDamage());
                return leader.Object.Active;
            },
            90
        );
        Assert.Equal(["1/3", "2/3", "3/3", "10 came"], told);
        Assert.Equal(stop, soldier.CurrentPlayerTrigger);

        game.Run(2);
        leader.GetDamage(default, default, leader._health!.LethalDamage());
        game.Until(() => soldier.CurrentPlayerTrigger!.Chest && soldier.isInTrigger, 20);
        Assert.False(KVR_EnemySpawner.Instance.Alive());
    }
}
