using Duskline.Framework;
using quillmoor.bridge;
using quillmoor.chestsytem.runtime;
using quillmoor.uimanager.runtime;
using State = quillmoor.chestsytem.runtime.KVR_ChestSlot.ChestState;

namespace Duskline.Game.Tests;

/// <summary>What he brings home below PLAY.</summary>
public class LevelPrizesTests
{
    static KVR_ChestSystem Chests => KVR_ChestSystemSingleton.Instance!.ChestSystem;
    static KVR_ChestSystem Drop => World.Find<LevelPrizes>()!.drop;
    static int Full => Chests.chestSlotScripts.Count(slot => slot.isOccupied);

    /// <summary>He wins a level, closes the game with it, and comes back.</summary>
    static void ComeHome(TestHost game, int level)
    {
        game.Restart();
        PlayerPrefsKVR.SetInt("KVR_GlobalLevelIndex", level);
        game.OpenMenu();
        game.Run(7);
    }

    /// <summary>Of the chest that is falling onto the screen.</summary>
    static void TakeWhatIsIn(TestHost game, KVR_ChestSystem chests)
    {
        game.Until(() => chests.canClick, 5);
        while (!chests.spawnedChestOpeningAnim!._Objects[0].Active)
        {
            game.Tap("Touch");
            game.Run(0.5f);
        }
        game.Run(1);
        game.Tap("Take");
    }

    [Fact]
    public void Each_won_level_brings_a_chest_while_there_is_room_and_a_mark_until_the_supply_drop_is_there()
    {
        using var game = new TestHost();
        game.OpenMenuAt(1);
        game.Run(5);
        Assert.Equal((0, 0, 3), (Full, Drop.currentChestIntervalIndex, Drop.StepsLeft));
        ComeHome(game, 2);
        game.Tap("Drop");
        game.Run(0.5f);
        Assert.Equal("Levels until the supply drop: 2", Here.Screens!.GetspawnedUIsWithTag("TextBox")[^1].texts[0].Text);
        Assert.Equal((1, 1), (Full, Drop.currentChestIntervalIndex));
        ComeHome(game, 4); // two levels in one go
        Assert.Equal((3, 3), (Full, Drop.currentChestIntervalIndex));
        ComeHome(game, 5);
        ComeHome(game, 6); // all places are full: this one waits
        Assert.Equal((3, 3), (Full, Drop.currentChestIntervalIndex));

        var opened = 0;
        Chests.MultipleClicksChestOpenedEvent.Add(() => opened++);
        game.Tap("Ready");
        TakeWhatIsIn(game, Drop);
        game.Run(4);
        Assert.Equal(1, opened);
        Assert.Equal((6, 2), (Drop.levelInterval, Drop.currentChestIntervalIndex)); // the marks that had to wait

        var slot = Chests.chestSlotScripts[0];
        slot.RemoveChest(slot.ChestData!);
        game.Run(4);
        Assert.Equal((3, State.Idle), (Full, slot.chestState));
        slot.RemoveChest(slot.ChestData!);
        game.Run(4);
        Assert.Equal(2, Full); // one, not a heap
    }

    [Fact]
    public void A_chest_that_he_opens_together_with_PLAY_does_not_come_over_the_fight()
    {
        using var game = new TestHost();
        game.OpenMenuAt(1);
        game.Run(5);
        ComeHome(game, 2);
        var slot = Chests.chestSlotScripts[0];
        slot.chestState = State.ReadyToOpen;
        slot.ChangeChestSprite();
        game.Frames(2);
        int before = Owned();
        var place = slot.looks[(int)State.ReadyToOpen].Get<Rect>()!.Centre;
        var finger = game.Press(place.X, place.Y);
        game.World.System<InputSystem>().KeyDown(Key.Enter);
        finger.Lift();
        game.World.System<InputSystem>().KeyUp(Key.Enter);
        game.Until(() => GameManager.Instance!.IsInputActive, 30);
        game.Run(2);
        Assert.False(Chests.spawnedChestOpeningAnim.Alive());
        Assert.Equal(0, Full);
        Assert.True(Owned() > before); // what was in it is his all the same

        static int Owned() => Here.Items!.DefaultInventory!.Items.Values.Sum(entry => entry.quantity);
    }

    [Fact]
    public void Supply_drop_opens_also_for_who_turns_the_page_in_the_same_moment()
    {
        using var game = new TestHost();
        game.OpenMenuAt(3);
        game.Run(5);
        ComeHome(game, 6);
        var drop = Drop;
        game.Until(() => drop.IsIntervalChestReady, 10);
        game.Run(2);
        drop.SpawnedIntervalChangeInfo!.FindBelow("Ready")!.Get<Button>()!.Click();
        KVR_MainMenuButtonsController.Instance!.Buttons["M_Shop"].ButtonClicked();
        TakeWhatIsIn(game, drop);
        Assert.False(drop.Object.Active);
    }

    [Fact]
    public void Who_plays_at_once_on_the_first_start_wins_his_first_chest_all_the_same()
    {
        using var game = new TestHost();
        PlayerPrefsKVR.SetBool("KVRU_M_Notes_Unlocked", true); // no window comes in between
        game.Load("Main");
        game.Until(() => World.Find<LevelPrizes>(inactive: false).Alive(), 20);
        game.Frames(2);
        World.Find<LevelPrizes>()!.Object.SetActive(false); // the menu goes before it was home
        ComeHome(game, 2);
        Assert.Equal((1, 1), (Full, Drop.currentChestIntervalIndex));
    }

    [Fact]
    public void Who_plays_on_at_once_finds_his_chest_when_he_comes_back()
    {
        using var game = new TestHost();
        game.OpenMenuAt(1);
        ComeHome(game, 2);
        Here.Hub!.IncreaseGlobalLevelIndex();
        var row = World.Find<LevelPrizes>()!.Object;
        row.SetActive(false);
        Assert.Equal((2, false), (Full, Chests.IsSlotting));
        row.SetActive(true);
        game.Run(2.6f);
        Assert.Equal(2, Full);

        Here.Hub!.IncreaseGlobalLevelIndex();
        game.Until(() => Chests.IsSlotting, 3);
        game.Run(1);
        row.SetActive(false); // in the middle of the flight
        Assert.Equal((3, false), (Full, Chests.IsSlotting));
        Assert.All(Chests.chestSlotScripts.Take(3), slot => Assert.True(slot.looks[1].ActiveSelf));
    }

    [Fact]
    public void Who_opens_a_chest_before_the_new_ones_come_loses_none_of_them()
    {
        using var game = new TestHost();
        game.OpenMenuAt(1);
        ComeHome(game, 2);
        game.Restart();
        PlayerPrefsKVR.SetInt("KVR_GlobalLevelIndex", 4);
        game.OpenMenu();
        game.Run(1);
        Chests.Open(Chests.chestSlotScripts[0].ChestData!, null, null, null);
        TakeWhatIsIn(game, Chests);
        game.Run(4);
        Assert.Equal(3, Full);
    }

    [Fact]
    public void One_press_on_Play_while_his_chest_flies_home_begins_the_level()
    {
        using var game = new TestHost();
        game.OpenMenuAt(1);
        game.Restart();
        PlayerPrefsKVR.SetInt("KVR_GlobalLevelIndex", 2);
        game.OpenMenu();
        game.Until(() => Chests.IsSlotting, 7);
        game.Until(() => Chests.slottingAnimControl.Alive(), 1);
        Assert.Throws<InvalidOperationException>(() => game.Tap("First")); // what has no key stays covered
        // In the end the chest passes over PLAY, in a picture of its place.
        var place = Chests.slottingAnimControl!.currentAllSlots[0];
        game.Until(() => place.looks[1].ActiveSelf, 3);
        place.Object.Position = World.Find<LevelPrizes>()!.Object.Parent!.FindBelow("Play")!.Get<Rect>()!.Centre;
        game.Tap("Play");
        game.Run(1);
        Assert.Equal((GameState.InLevel, 1, false), (Here.Hub!.CurrentGameState, Full, Chests.IsSlotting));
        Assert.False(Here.Screens!.IsMenuCovered);
    }
}
