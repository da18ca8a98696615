using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests.Levels;

public class SkyTests
{
    [Fact]
    public void A_sky_beyond_the_list_is_its_last_and_its_fog_does_not_end_before_it_begins()
    {
        using var game = new TestHost();
        var sun = World.New("Sun");
        var skies = sun.Add<SkyboxController>();
        skies.directionLight = sun.Add<Light>();
        for (int i = 1; i <= 4; i++)
            skies.skyData.Add(new() { LightIntensity = i, FogStartDistance = -5, FogEndDistance = -10 });
        game.Frames(1);

        skies.SetIndexAndApply(9);
        Assert.Equal((3, 4), (skies.CurrentIndex, skies.directionLight.Intensity));
        Assert.Equal((0, 0), (Sky.Fog.Start, Sky.Fog.End));
    }

    [Fact]
    public void Another_sky_comes_behind_each_loading_screen_and_never_before_his_eyes()
    {
        using var game = new TestHost();
        game.OpenMenuAt(5);
        var skies = World.Find<SkyboxController>()!;
        var player = new ScriptedPlayer(game);
        for (int visit = 0; visit < 4; visit++)
        {
            int before = skies.CurrentIndex;
            player.PressPlay();
            game.Run(2);
            Assert.Equal(before, skies.CurrentIndex);
            GameManager.Instance!.LeaveForMenu();
            game.Until(() => skies.CurrentIndex != before, 5);
            Assert.True(KVR_GameScreenManager.Instance!.IsSceneCovered);
        }
    }
}
