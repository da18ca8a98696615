using Duskline.Framework;

namespace Duskline.Game.Tests;

public class ServicesTests
{
    [Fact]
    public void The_games_own_items_and_music_are_there_after_the_start()
    {
        using var game = new TestHost();
        Assets.Load<Template>("services/items")!.Instantiate();
        Assets.Load<Template>("services/toolkit")!.Instantiate();
        foreach (
            var step in (KVR_MonoInitializableBase[])
                [
                    World.Find<KVR_InventoryInstance>()!,
                    World.Find<KVR_LevelUpManager>()!,
                    KVR_EconomyManager.Instance,
                ]
        )
        {
            var run = step.InitializeAsync(default);
            game.Until(() => run.IsCompleted, 5);
            Assert.True(run.IsCompletedSuccessfully);
        }

        var inventory = KVR_InventoryInstance.Instance!.Inventory()!;
        foreach (var gun in inventory.Config.itemDatabase.Values.Where(i => i.OtherCategory == "Gun"))
        {
            inventory.AddItem(gun.Name);
            var offer = inventory.levelUpService.SetupUpgrade(inventory.GetItemEntry(gun.Name)!);
            Assert.True(offer.currentCurrencyCostDict["Money"] > 0 && offer.nextUpgradeValues["Damage"] > 0);
        }
        KVR_MusicManager.Instance!.PlayMusic(1);
        game.Run(2.5f);
        Assert.Equal(1, KVR_MusicManager.Instance.MusicGroup[1].Source!.Volume);
    }
}
