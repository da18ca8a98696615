using Duskline.Framework;

namespace Duskline.Game.Tests.Levels;

public class DoorTests
{
    [Fact]
    public void One_finger_gets_through_the_store()
    {
        using var game = new TestHost();
        var soldier = game.StandAt("hall_3", 0, onHisWay: true);
        new ScriptedPlayer(game).Until(() => soldier._playerTriggerIndex == 4, 180);
        Assert.True(soldier._health!.CurrentHealth > 0);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_kicked_door_slows_those_behind_it_until_the_last_one_or_the_soldier_has_fallen(bool wins)
    {
        using var game = new TestHost();
        game.StandAt("hall_3", 1);
        var level = GameManager.Instance!;
        var soldier = level._playerManager!;
        var stop = soldier.CurrentPlayerTrigger!;
        var finger = game.Press(960, 540);
        game.Until(() => soldier.IsSlowMotionActive && soldier.IsAiming, 3);
        Assert.Equal(0.4f, level.SlowMotionMultiplier);
        game.Until(() => Mixer.SlowMotion == 1, 1);

        // He stays out whatever the finger does.
        finger.Lift();
        game.Run(0.5f);
        Assert.True(soldier.IsZoomedIn);

        if (wins)
        {
            foreach (var enemy in stop.Enemies)
                enemy.Kill();
            game.Until(() => soldier._playerTriggerIndex == 3 && soldier.isInTrigger, 15);
        }
        else
        {
            soldier._health!.Kill();
            game.Run(3);
            game.Tap("Retry");
            game.Until(() => soldier._playerTriggerIndex == 1 && soldier.isInTrigger, 30);
        }
        Assert.False(soldier.IsSlowMotionActive || soldier.ZoomInputDisable || soldier.IsZoomedIn);
        Assert.Equal(1, level.SlowMotionMultiplier);
        game.Until(() => Mixer.SlowMotion == 0, 1);
    }

    /// <summary>Slowed down they took longer to aim than they stayed up: nobody there ever fired.</summary>
    [Theory, InlineData("hall_3"), InlineData("hall_6")]
    public void Those_behind_the_door_shoot_at_who_dreams(string place)
    {
        using var game = new TestHost();
        var soldier = game.StandAt(place, 1);
        game.Press(900, 900);
        game.Until(() => soldier._health!.CurrentHealth < soldier._health.Max, 40);
        Assert.True(soldier.IsSlowMotionActive);
    }

    /// <summary>Sent on twice, by the end of the door's group and by its stop, he ran past the leader and lost.</summary>
    [Fact]
    public void Who_learns_about_better_gear_at_the_door_stops_the_leader_behind_it()
    {
        using var game = new TestHost();
        var soldier = game.StandAt("hall_3", 1);
        var door = soldier.CurrentPlayerTrigger!;
        KVR_InventoryInstance.Instance!.DefaultInventory!.AddItem("Money", 1000);
        game.Until(() => soldier.IsSlowMotionActive, 3);
        foreach (var enemy in door.Enemies)
            enemy.Kill();
        game.Until(() => soldier.isOnboardingOpen, 3);
        game.Run(5);
        Assert.False(door.IsPlayerExit || soldier.IsSlowMotionActive);
        Assert.Contains(game.Seen, drawn => drawn.OrNull() is Text { Text: "Your soldier waits: upgrade him in the backpack" });

        var player = new ScriptedPlayer(game);
        player.Until(() => soldier.CurrentPlayerTrigger != door && soldier.isInTrigger, 60);
        var leader = soldier.CurrentPlayerTrigger!.Enemies.Single();
        player.Until(() => soldier.CurrentPlayerTrigger!.Chest, 90);
        Assert.True(leader._isDead);
    }

    [Fact]
    public void Cones_behind_the_door_fly_into_the_store_and_leave_him_the_way()
    {
        using var game = new TestHost();
        var door = game.StandAt("hall_3", 1).CurrentPlayerTrigger!.Object.Child("Door")!;
        var cones = door.Children.Where(thing => thing.Name.StartsWith("Cone")).ToArray();
        game.Until(() => cones.All(cone => cone.LocalPosition.Y > 1), 2);
        game.Until(() => cones.All(cone => cone.Get<Body>()!.IsSleeping), 8);
        Assert.All(cones, cone => Assert.True(MathF.Abs(cone.LocalPosition.X) > 1 && cone.LocalPosition.Z > 2));
    }
}
