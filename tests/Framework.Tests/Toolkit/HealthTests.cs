using Duskline.Framework;

namespace Duskline.Tests.Toolkit;

public class HealthTests
{
    static KVR_Health Soldier(Action<KVR_Health>? with = null)
    {
        var home = World.New("Soldier");
        home.SetActive(false);
        var health = home.Add<KVR_Health>();
        health.Difficulty = new();
        health.CurrentHealth = 100;
        health.ResetOnStart = false;
        with?.Invoke(health);
        home.SetActive(true);
        return health;
    }

    [Fact]
    public void A_hit_is_told_in_a_fixed_order()
    {
        using var plain = new InCulture("");
        using var game = new TestHost();
        var health = Soldier();
        var told = new List<string>();
        health.HealthDecreaseValue.Add(value => told.Add($"dealt {value}"));
        health.TakeDamageWithValue.Add(value => told.Add($"left {value}"));
        health.OnHealthDecreased.Add(value => told.Add($"taken {value}"));
        health.TakeDamage.Add(() => told.Add("hit"));
        health.GetCurrentHealthNormalized.Add(value => told.Add($"share {value}"));
        health.Dead.Add(() => told.Add("dead"));

        health.HealthDecrease(33.333f);
        Assert.Equal(["dealt 33", "left 66", "taken 33.333", "hit", "share 0.6667"], told);
        Assert.Equal(66.67f, health.CurrentHealth);
    }

    [Theory]
    [InlineData(1, 85)]
    [InlineData(2, 90)]
    [InlineData(3, 95)]
    [InlineData(7, 100)]
    public void Difficulty_decides_how_much_a_hit_takes(int difficulty, float left)
    {
        using var game = new TestHost();
        var health = Soldier(h => h.Difficulty!.GameDifficulty = difficulty);
        health.HealthDecrease(10);
        Assert.Equal(left, health.CurrentHealth);
    }

    [Fact]
    public void He_dies_once_even_when_his_death_hits_him_again()
    {
        using var game = new TestHost();
        var health = Soldier();
        var deaths = 0;
        health.Dead.Add(() =>
        {
            deaths++;
            health.HealthDecrease(5); // he carried a grenade
        });
        health.Kill();
        health.Kill();
        Assert.Equal((1, true), (deaths, health.isDead));

        health.HealthIncrease(50);
        Assert.False(health.isDead);
        health.Kill();
        Assert.Equal(2, deaths);
    }

    [Fact]
    public void Who_is_revived_in_the_moment_of_his_death_can_die_again()
    {
        using var game = new TestHost();
        var health = Soldier();
        var lives = 2;
        health.Dead.Add(() =>
        {
            if (--lives > 0)
                health.HealthIncrease(50);
        });
        health.Kill();
        Assert.Equal((50, false), (health.CurrentHealth, health.isDead));
        health.Kill();
        Assert.Equal((0, true), (lives, health.isDead));
    }

    [Fact]
    public void Written_health_is_rounded_and_kept_in_range()
    {
        using var game = new TestHost();
        var health = Soldier();
        health.Health = 0.125f;
        Assert.Equal(0.12f, health.Health);
        health.HealthAi = 250;
        Assert.Equal(100, health.HealthAi);
        health.HealthIncreasePercentage(0.5f);
        Assert.Equal(150, health.CurrentHealth);
    }

    [Fact]
    public void The_bar_changes_colour_and_stays_full_after_a_revival()
    {
        using var game = new TestHost();
        var fill = World.New("Fill");
        fill.Add<Rect>();
        var image = fill.Add<Image>();
        var (front, back) = (World.New("Front").Add<Slider>(), World.New("Back").Add<Slider>());
        front.Fill = fill.Get<Rect>();
        Color orange = new(1, 0.5f, 0),
            red = new(1, 0, 0);
        var health = Soldier(h =>
        {
            h.Bar01 = [front];
            h.Bar02 = [back];
            h.EnableColor = true;
            h.ColorData = [new() { percent = 30, color = red }, new() { percent = 60, color = orange }];
        });
        game.Frames(2);
        Assert.Equal((100, 100, health.DefaultColor), (front.Value, back.Value, image.Color));

        health.HealthDecrease(20);
        Assert.Equal(health.DefaultColor, image.Color);
        health.HealthDecrease(30);
        Assert.Equal(orange, image.Color);
        health.HealthDecrease(5);
        Assert.Equal(Color.Lerp(orange, red, 0.5f), image.Color);
        game.Run(0.2f);
        Assert.Equal((45, 100), (front.Value, back.Value));

        health.ResetValues(); // while the second bar is still on its way down
        game.Run(2);
        Assert.Equal((100, 100, health.DefaultColor), (front.Value, back.Value, image.Color));
    }
}
