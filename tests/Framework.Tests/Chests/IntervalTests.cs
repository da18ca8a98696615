using quillmoor.chestsytem.runtime;
using State = quillmoor.chestsytem.runtime.KVR_ChestSlot.ChestState;

namespace Duskline.Tests.Chests;

/// <summary>A chest that comes nearer with every level, as the makers' storeroom has it.</summary>
public class IntervalTests
{
    static KVR_ChestSystem Storeroom()
    {
        var home = Assets.Load<Template>("storeroom/chests")!.Instantiate(UI.GameScreen.Windows);
        return home.Get<KVR_ChestSystem>()!;
    }

    static string Percent(KVR_ChestSystem system) =>
        system.SpawnedIntervalChangeInfo!.Get<KVR_ChestUIAssigner>()!._Texts[1].Text;

    [Fact]
    public void Three_levels_fill_a_chest_that_then_flies_to_a_place_for_a_day()
    {
        using var screen = new ChestScreen();
        var (game, chests) = (screen.Game, Storeroom());
        game.Frames(2);
        foreach (
            var (level, from, to) in ((int, string, string)[])
                [(5, "0%", "33%"), (6, "33%", "66%"), (9, "66%", "100%")]
        )
        {
            chests.SetChestInterval(level);
            chests.SetChestInterval(level); // the same again blocks nothing
            game.Run(0.2f);
            Assert.Equal(from, Percent(chests));
            game.Run(1.3f);
            Assert.Equal(to, Percent(chests));
            game.Run(1.5f);
        }
        Assert.True(chests.IsIntervalChestReady);
        var chest = chests.currentIntervalChest!;
        game.Tap("Claim");
        game.Run(0.5f);
        var slot = chests.chestSlotScripts[0];
        Assert.Equal((chest, true), (slot.ChestData, chests.IsSlotting)); // his while it still flies
        Assert.False(slot.chestImage!.Enabled);
        game.Until(() => !chests.IsSlotting, 6);
        Assert.Equal(
            (State.OnCountdown, null, 0),
            (slot.chestState, chests.currentIntervalChest, chests.currentChestIntervalIndex)
        );
        Assert.False(chests.ShowsInterval);

        chests.OpenSlots();
        chests.CloseSlots(true);
        chests.OpenSlots(); // the last wish counts
        game.Run(1);
        var places = chests.slotsOpenCloseTransforms;
        Assert.Equal((true, true), (chests.isOpen, slot.chestImage!.Enabled));
        Assert.All(chests.chestSlotScripts, one =>
            Assert.Equal(places[one.slotIndex].Position.Y, one.Object.Position.Y, 1f)
        );

        game.Pass(TimeSpan.FromHours(24));
        game.Run(1.1f);
        Assert.Equal((State.Empty, false), (slot.chestState, slot.isOccupied));
    }

    [Fact]
    public void Without_a_free_place_a_claimed_chest_has_one_last_chance()
    {
        using var screen = new ChestScreen();
        var (game, chests) = (screen.Game, Storeroom());
        chests.useInternalSlottingAnims = false;
        game.Frames(2);
        for (var i = 0; i < 3; i++)
            chests.CheckSlotsAndTryToAssign(screen.Kind("field_crate"), false);
        for (var i = 0; i < 3; i++)
        {
            chests.IncreaseChestInterval();
            game.Run(3.5f);
        }
        var chest = chests.currentIntervalChest!;
        game.Tap("Claim");
        game.Run(0.5f);
        Assert.Equal((chest, -1), (chests.CachedRVChestData, chests.CachedRVChestSlotIndex));
        chests.RVSuccesful();
        game.Until(() => chests.canClick, 5);
        Assert.Equal(chest.chestName, chests.spawnedChestOpeningAnim!._Texts[0].Text);
        Assert.False(chests.ShowsInterval);
    }
}
