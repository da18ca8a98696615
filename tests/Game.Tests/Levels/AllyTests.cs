namespace Duskline.Game.Tests.Levels;

public class AllyTests
{
    [Fact]
    public void Another_of_ours_takes_the_place_of_the_fallen_while_the_player_stays()
    {
        using var game = new TestHost();
        var stop = game.StandAt("yard_1", 2).CurrentPlayerTrigger!;
        var place = stop._friendlyWaveSpawnDatas[0].CoverPoint!.Get<WaveCoverPoint>()!;
        game.Until(() => place.isOccupied, 10);
        var first = stop.SpawnedFriendlyWaveControllersTemp.Single();

        game.Run(5);
        Assert.Single(stop.SpawnedFriendlyWaveControllersTemp);
        first.Kill();
        Assert.True(first._isDead);
        game.Until(() => place.isOccupied, 15);
        Assert.Equal(2, stop.SpawnedFriendlyWaveControllersTemp.Count);
        Assert.False(GameManager.Instance!.IsLevelFailed);
    }
}
