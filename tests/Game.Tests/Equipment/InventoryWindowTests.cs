using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests.Equipment;

public class InventoryWindowTests
{
    [Fact]
    public void A_hundred_openings_leave_nothing_behind()
    {
        using var game = new TestHost();
        game.OpenMenu();
        LookThroughAllPages(game, 5);
        var before = new Holdings();
        LookThroughAllPages(game, 50);
        var between = new Holdings();
        LookThroughAllPages(game, 50);
        var left = string.Join('\n', new Holdings().GrownSteadily(between, before, more: 45));
        Assert.True(left == "", left);
        Assert.Equal(0, PictureSystem.Here.Covers);
    }

    [Fact]
    public void Going_to_and_fro_between_pages_keeps_nothing()
    {
        using var game = new TestHost();
        game.OpenMenu();
        game.Tap("First");
        game.Run(1);
        Look(3);
        var before = new Holdings();
        Look(10);
        var between = new Holdings();
        Look(10);
        var left = string.Join('\n', new Holdings().GrownSteadily(between, before, more: 9));
        Assert.True(left == "", left);

        void Look(int times)
        {
            for (int i = 0; i < times; i++)
                foreach (string page in (string[])["Character", "Equipment", "Notes", "Equipment"])
                {
                    game.Tap(page);
                    game.Run(0.4f);
                }
            game.Run(2);
        }
    }

    [Fact]
    public void Details_that_go_without_being_closed_are_let_go()
    {
        using var game = new TestHost();
        game.OpenMenu();
        game.Tap("First");
        game.Run(1);
        var menu = InventoryMenu.Instance!.equipmentMenu!;
        Look(5);
        var before = new Holdings();
        Look(20);
        var between = new Holdings();
        Look(20);
        var left = string.Join('\n', new Holdings().GrownSteadily(between, before, more: 18));
        Assert.True(left == "", left);

        void Look(int times)
        {
            for (int i = 0; i < times; i++)
            {
                menu.spawnedGunItems["Ranger Rifle"].Card.ButtonAt(CardParts.Buttons.Whole)!.Click();
                game.Run(0.3f);
                World.Destroy(menu.equipmentDetailsUi!.Object);
                game.Frames(2);
            }
        }
    }

    [Fact]
    public void It_gives_back_the_chest_that_it_covered()
    {
        using var game = new TestHost();
        var chest = game.GoToChest(segment: 0);
        var level = GameManager.Instance!;

        // The chest has a button for the backpack, and both windows close by the topmost cross.
        game.TapOn(chest.buttons[3]);
        game.Until(() => InventoryMenu.Instance.Alive(), 2);
        game.Run(1);
        Assert.Throws<InvalidOperationException>(() => game.Tap("Open"));
        game.TapOn(InventoryMenu.Instance!.uiElement!.closeButtons[0]);
        game.Run(0.5f);
        Assert.False(InventoryMenu.Instance.Alive());
        Assert.True(level.activeChestMenu.Alive());
        Assert.False(level.currentInGame!.IsOpen);

        // Beside the chest lies a page of the story; when he has read it, he goes on.
        chest.Close();
        game.Until(() => NewPage().Alive(), 5);
        game.Run(0.5f);
        game.TapOn(NewPage()!.closeButtons[0]);
        game.Until(() => level.IsInputActive && level.currentInGame.IsOpen, 10);
        Assert.Single(NoteBookManager.Instance!.GetUnlockedNotes());
        Assert.True(PlayerPrefsKVR.GetBool("KVRU_M_Notes_Unlocked", false)); // at home nobody tells him of them

        static KVR_UIElement? NewPage() =>
            KVR_UIManager
                .Instance!.defaultPopupParent!.Children.FirstOrDefault(window => window.Name == "Note page")
                .OrNull()
                ?.Get<KVR_UIElement>();
    }

    [Fact]
    public void A_gift_that_comes_while_the_page_opens_can_be_taken()
    {
        using var game = new TestHost();
        game.OpenMenuAt(2);
        for (int frames = 0; frames < 6; frames++)
        {
            game.Tap("Inventory");
            game.Frames(frames);
            KVR_InventoryInstance.Instance!.DefaultInventory!.AddItem("Money");
            game.Run(1);
            game.Tap("Take");
            game.Run(1);
            game.Tap("Close");
            game.Run(1);
        }
    }

    [Fact]
    public void Equipment_always_begins_with_the_gun_in_his_hand()
    {
        using var game = new TestHost();
        game.OpenMenu();
        game.Tap("First");
        game.Run(2);
        Assert.Equal("Ranger Rifle", Shown());
        game.Tap("Character");
        game.Run(0.5f);
        Assert.Null(Shown());
        game.Tap("Equipment");
        game.Run(0.5f);
        Assert.Equal("Ranger Rifle", Shown());

        static string? Shown() =>
            InventoryMenu.Instance!.equipmentMenu!.equipmentDetailsUi.Alive()
                ? InventoryMenu.Instance.equipmentMenu.ShownItem?.Name
                : null;
    }

    [Fact]
    public void Soldier_in_the_menu_holds_the_gun_that_he_takes_along()
    {
        using var game = new TestHost();
        game.OpenMenu();
        var hand = World.Find<HoldsGun>()!.Get<CharacterReferences>()!.rightHand!;
        Assert.StartsWith("Ranger Rifle", Held());
        var pistol = (GunItem)KVR_ItemDatabaseConfig.Instance!.itemDatabase["Patrol Pistol"];
        EquipmentManager.Instance!.Slot(0, pistol);
        game.Run(0.5f);
        Assert.StartsWith("Patrol Pistol", Held());

        string Held() => Assert.Single(hand.Children, child => child.Active && child.Get<Gun>().Alive()).Name;
    }

    [Fact]
    public void Details_over_the_soldiers_page_have_a_way_back_to_it()
    {
        using var game = GunTests.Fight();
        KVR_InventoryInstance.Instance!.DefaultInventory!.AddItem("Food", 2);
        KVR_InventoryInstance.Instance.DefaultInventory.AddItem("Soldier Tag");
        game.Run(0.5f);
        game.Tap("Backpack");
        game.Run(4);
        // What he has just found had shown the counters for a moment; now they stay.
        Assert.True(World.Find<KVR_CurrencyUIController>()!.CurrencyGroupsDict["Default"].isShown);
        var menu = InventoryMenu.Instance!;
        var view = menu.characterMenu!.currentUI!;
        var card = view.transforms[3].Children[0];
        game.TapOn(card.Get<Rect>()!);
        game.Run(1);
        var details = menu.equipmentMenu!.equipmentDetailsUi!;
        Assert.True(details.gameObjects[25].Active);
        Assert.False(view.buttons[0].Object.Active);
        game.TapOn(details.closeButtons[0]);
        game.Run(1);
        Assert.False(details.Alive());
        Assert.True(menu.Alive());
        Assert.True(menu.characterMenu.currentUI.Alive());
        Assert.Equal(2, menu.characterMenu.currentUI!.transforms[3].Children.Count);

        // Nor do they outlast the window.
        game.TapOn(menu.characterMenu.currentUI.transforms[3].Children[0].Get<Rect>()!);
        game.Run(1);
        details = menu.equipmentMenu.equipmentDetailsUi!;
        Assert.True(details.Alive());
        game.TapOn(menu.uiElement!.closeButtons[0]);
        game.Run(1);
        Assert.Equal((false, false), (menu.Alive(), details.Alive()));
    }

    static void LookThroughAllPages(TestHost game, int times)
    {
        for (int i = 0; i < times; i++)
        {
            game.Tap("First");
            game.Run(0.3f);
            game.Tap("Character");
            game.Run(0.3f);
            game.Tap("Notes");
            game.Run(0.1f);
            game.Tap("Close");
            game.Until(() => !InventoryMenu.Instance.Alive(), 2);
            game.Run(0.2f);
        }
        game.Run(3);
    }
}
