using Duskline.Engine;
using Duskline.Framework;
using quillmoor.bridge;
using quillmoor.offlinerewards.runtime;

namespace Duskline.Game.Tests;

public class EnergyPlayTests
{
    [Fact]
    public void Where_a_fight_costs_energy_it_takes_one_and_none_brings_no_fight()
    {
        using var game = new TestHost();
        KVR_OfflineRewardConfig.Instance!.energySystemOn = true;
        game.OpenMenu();
        var energy = KVR_EnergyManager.Instance!;
        Assert.True(energy.ConsumeEnergy(14));
        game.TapOn(World.Find<KVR_EnergyButton>()!.playButton!);
        game.TapOn(World.Find<KVR_EnergyButton>()!.playButton!);
        game.Until(() => GameManager.Instance!.IsInputActive, 30);
        Assert.Equal(0, energy.GetCurrentEnergy());

        game.Restart();
        KVR_OfflineRewardConfig.Instance!.energySystemOn = true;
        game.OpenMenu();
        var button = World.Find<KVR_EnergyButton>()!;
        Assert.False(button.playButton!.Object.Active);
        button.HandlePlayClicked();
        game.Run(1);
        Assert.Equal(GameState.InMainMenu, KVR_GameSettings.Instance!.CurrentGameState);
        game.Pass(TimeSpan.FromMinutes(5));
        game.Run(1);
        Assert.True(button.playButton.Object.Active);
    }
}
