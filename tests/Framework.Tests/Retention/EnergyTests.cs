using Duskline.Framework;
using quillmoor.offlinerewards.runtime;

namespace Duskline.Tests.Retention;

/// <summary>At most 5, one in 5 minutes, 15 at first.</summary>
public class EnergyTests
{
    static KVR_OfflineRewardConfig Rules => KVR_OfflineRewardConfig.Instance!;
    static KVR_EnergyManager Energy => KVR_EnergyManager.Instance!;

    static HomeBase Home(Action? rules = null, int left = 15)
    {
        var home = new HomeBase(_ =>
        {
            Rules.energySystemOn = true;
            rules?.Invoke();
        });
        Assert.Equal(15, Energy.GetCurrentEnergy());
        if (left < 15)
            Assert.True(Energy.ConsumeEnergy(15 - left));
        return home;
    }

    [Theory]
    [InlineData(2, 17, 5, 0, 0)]
    [InlineData(4, 17, 5, 0, 0)]
    [InlineData(2, 7, 3, 180, 480)]
    [InlineData(0, 4.5, 0, 30, 1230)]
    [InlineData(9, 600, 9, 0, 0)]
    public void It_comes_back_while_he_is_away(int left, double minutes, int then, int toNext, int toFull)
    {
        using var home = Home(left: left);
        home.Restart(TimeSpan.FromMinutes(minutes));
        Assert.Equal(then, Energy.GetCurrentEnergy());
        Assert.Equal(toNext, Energy.GetTimeToNextEnergy().TotalSeconds);
        Assert.Equal(toFull, Energy.GetTimeToFullEnergy().TotalSeconds);
    }

    [Fact]
    public void It_comes_back_while_he_plays_and_each_spending_begins_the_wait_anew()
    {
        using var home = Home(left: 3);
        home.Game.Run(150);
        Assert.True(Energy.ConsumeEnergy(1));
        home.Game.Run(298);
        Assert.Equal(2, Energy.GetCurrentEnergy());
        home.Game.Run(4);
        Assert.Equal((3, 3), (Energy.GetCurrentEnergy(), home.Owned.GetQuantity("Energy")));
        home.Game.Day(-1); // his clock is set back
        home.Game.Run(302);
        Assert.Equal(4, Energy.GetCurrentEnergy());
    }

    [Fact]
    public void Nobody_spends_more_than_he_has_or_less_than_one()
    {
        using var home = Home(left: 1);
        var empty = 0;
        KVR_EnergyManager.OnEnergyEmpty += () => empty++;
        foreach (var amount in (int[])[0, -3, 2])
            Assert.False(Energy.ConsumeEnergy(amount));
        Assert.Equal((1, 1), (Energy.GetCurrentEnergy(), empty));
        Assert.True(Energy.ConsumeEnergy(1));
        Assert.False(Energy.ConsumeEnergy(1));
        Assert.Equal(0, home.Owned.GetQuantity("Energy"));
        Assert.True(empty > 2);
    }

    [Fact]
    public void Three_videos_a_day_bring_energy()
    {
        using var home = Home(() => Rules.energyPerAd = 2, left: 0);
        home.Network.Load(true);
        for (var video = 0; video < 4; video++)
        {
            home.Network.Earned = null;
            Energy.WatchAdForEnergy(null, null);
            home.Network.Earned?.Invoke("EnergyRefill");
        }
        Assert.Equal(5, Energy.GetCurrentEnergy()); // the third one brought what there was room for
        Energy.ConsumeEnergy(5);
        Assert.False(Energy.CanWatchAdForEnergy());
        home.Restart(TimeSpan.FromMinutes(1));
        Assert.False(Energy.CanWatchAdForEnergy());
        home.Restart(TimeSpan.FromDays(1));
        Energy.ConsumeEnergy(5);
        Assert.True(Energy.CanWatchAdForEnergy());
    }

    [Fact]
    public void Switched_off_there_is_none()
    {
        using var home = new HomeBase();
        Assert.False(KVR_EnergyManager.Instance.Alive());
        Assert.Equal(0, home.Owned.GetQuantity("Energy"));
    }
}
