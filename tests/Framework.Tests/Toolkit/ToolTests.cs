using Duskline.Framework;

namespace Duskline.Tests.Toolkit;

public class ToolTests
{
    [Fact]
    public void An_effect_that_shrinks_away_is_whole_for_its_next_user()
    {
        using var game = new TestHost();
        var effect = World.New("Smoke");
        effect.SetActive(false);
        var end = effect.Add<KVR_DestroySelf>();
        (end.DestroyTime, end.AnimationScale) = (1, true);
        effect.LocalScale = new(2);
        effect.SetActive(true);
        game.Run(1.2f);
        Assert.True(effect.Active && effect.LocalScale.X < 2);
        game.Run(0.3f);
        Assert.Equal((false, 2), (effect.Active, effect.LocalScale.X));

        effect.SetActive(true);
        game.Run(1.2f);
        effect.SetActive(false); // its user gives it back early
        effect.SetActive(true);
        game.Run(0.5f);
        Assert.Equal((true, 2), (effect.Active, effect.LocalScale.X));
    }

    [Fact]
    public void A_timer_ends_once_and_a_mission_is_completed_once()
    {
        using var game = new TestHost();
        var home = World.New("Range");
        var timer = home.Add<KVR_TimerFunc>();
        var mission = home.Add<KVR_Mission>();
        var completed = 0;
        mission.MissionCompleted.Add(() => completed++);
        timer.OnRaiseEvents.Add(mission.MissionIncrease);
        (timer.Timer, mission.MissionNumber) = (0.5f, 2);
        for (var round = 1; round <= 3; round++)
        {
            timer.WaitAndRaiseTimer();
            game.Run(2);
            Assert.Equal((round, round >= 2 ? 1 : 0), (mission.MissionIncreaserNum, completed));
        }
    }

    [Fact]
    public void A_mover_arrives_once_and_goes_on_telling_that_it_moves()
    {
        using var game = new TestHost();
        var home = World.New("Lift");
        var target = World.New("Up");
        target.Position = new(0, 1, 0);
        var mover = home.Add<KVR_MoveTowerds>();
        (mover.MovingObject, mover.TargetPosition, mover.Speed) = (home, target, 2);
        int moves = 0,
            arrivals = 0;
        mover.Moving.Add(() => moves++);
        mover.TargetArriva.Add(() => arrivals++);
        for (var frame = 0; frame < 60; frame++)
        {
            game.Frames(1);
            mover.UpdateThis();
        }
        Assert.Equal((60, 1, target.Position), (moves, arrivals, home.Position));
    }

    [Theory]
    [InlineData(KVR_Policy.OperationTypes.Ignore, KVR_Policy.CheckTypes.Tag, true)]
    [InlineData(KVR_Policy.OperationTypes.Include, KVR_Policy.CheckTypes.Tag, false)]
    [InlineData(KVR_Policy.OperationTypes.Ignore, KVR_Policy.CheckTypes.Script, false)]
    [InlineData(
        KVR_Policy.OperationTypes.Include,
        KVR_Policy.CheckTypes.Script | KVR_Policy.CheckTypes.Tag,
        false
    )]
    [InlineData(KVR_Policy.OperationTypes.Include, (KVR_Policy.CheckTypes)0, true)]
    public void A_policy_ignores_what_it_names_or_all_others(
        KVR_Policy.OperationTypes operation,
        KVR_Policy.CheckTypes check,
        bool ignored
    )
    {
        using var game = new TestHost();
        var policy = World.New("Gate").Add<KVR_Policy>();
        (policy.operation, policy.checkType, policy.identifiers) = (operation, check, ["Dog", "KVR_Mission"]);
        var dog = World.New("Dog");
        dog.Tag = "Dog";
        Assert.Equal(ignored, KVR_Policy.Check(dog, policy));
        Assert.False(KVR_Policy.Check(dog, null));
    }

    [Fact]
    public void Trigger_tells_of_the_balls_that_its_policy_lets_through()
    {
        using var game = new TestHost();
        var gate = World.New("Gate");
        gate.Add<SphereCollider>().IsTrigger = true;
        var policy = gate.Add<KVR_Policy>();
        (policy.operation, policy.identifiers) = (KVR_Policy.OperationTypes.Include, ["Player", "Enemy"]);
        var seen = new List<string>();
        int inside = 0;
        var trigger = gate.Add<KVR_Trigger>();
        trigger.Policy = policy;
        trigger.TriggerEnter.Add(ball => seen.Add("+" + ball.Name));
        trigger.TriggerExit.Add(ball => seen.Add("-" + ball.Name));
        var stay = gate.Add<KVR_TriggerStay>();
        stay.Policy = policy;
        stay.TriggerStay.Add(_ => inside++);
        var enemies = gate.Add<KVR_TriggerTag>();
        enemies.Tag = "Enemy";
        enemies.TriggerEnter.Add(ball => seen.Add("!" + ball.Name));
        foreach (var tag in (string[])["Player", "Enemy", "Loot"])
        {
            var ball = World.New(tag);
            ball.Tag = tag;
            ball.Add<SphereCollider>();
            ball.Add<Body>().IsKinematic = true;
            game.Run(0.1f);
            ball.Position = new(0, 10, 0);
            game.Run(0.1f);
        }
        Assert.Equal(["+Player", "-Player", "+Enemy", "!Enemy", "-Enemy"], seen);
        Assert.InRange(inside, 4, 24);
    }
}
