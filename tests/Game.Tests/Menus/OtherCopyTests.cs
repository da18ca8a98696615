using Duskline.Framework;
using Duskline.Tests;
using quillmoor.loginmanager.runtime;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests;

/// <summary>His account holds progress from another machine.</summary>
public sealed class OtherCopyTests : IDisposable
{
    const string Document = "/Duskline/ada.json";

    readonly CloudServer server = new();

    public void Dispose() => server.Dispose();

    /// <summary>Comes to the menu of a machine where he is signed in.</summary>
    void Play(TestHost game)
    {
        World.Current.System<WebSystem>().Instead = null;
        var copies = KVR_ConfigUtility.LoadConfig<KVR_SecurityConfig>()!;
        (copies.CloudSave, copies.RealtimeDbDatabaseUrl) = (true, server.Address);
        KVR_ConfigUtility.LoadConfig<KVR_LoginConfig>()!.autoCloudSave = true;
        KVR_SessionStorage.SaveSession(
            new("ada", "Account", CloudServer.Token, World.Clock.GetUtcNow().UtcDateTime.AddHours(1))
        );
        game.OpenMenuAt(2);
    }

    static void Await(TestHost game, Func<bool> test)
    {
        var limit = DateTime.UtcNow.AddSeconds(20);
        for (; !test() && DateTime.UtcNow < limit; Thread.Sleep(1))
            game.Frames(1);
        Assert.True(test());
        game.Run(1);
    }

    static int Money => KVR_InventoryInstance.Instance!.DefaultInventory!.GetQuantity("Money");

    static bool Says(TestHost game, string words) =>
        game.Seen.OfType<Text>().Any(label => label.Text.Contains(words));

    [Fact]
    public void He_is_asked_at_home_and_either_answer_holds()
    {
        const string Question = "Progress from another machine";
        using (var elsewhere = new TestHost())
        {
            Play(elsewhere);
            KVR_InventoryInstance.Instance!.DefaultInventory!.AddItem("Money", 5000);
            PlayerPrefsKVR.SaveDataForCloud("ada", null, null, null);
        }
        // The window has closed, and the copy arrived.
        Assert.Contains("Money", server.Documents[Document]);

        int mine;
        using (var game = new TestHost())
        {
            Play(game);
            mine = Money;
            Await(game, () => Says(game, Question));
            game.Type(Key.Escape); // decides nothing
            game.Tap("No");
            Await(game, () => server.Saves == 2 && !Says(game, "Saving..."));
            Assert.False(Says(game, Question));
        }

        using var other = new TestHost();
        Play(other);
        KVR_InventoryInstance.Instance!.DefaultInventory!.AddItem("Money", 70);
        Await(other, () => Says(other, Question));
        other.Tap("Yes");
        Await(other, () => Says(other, "Start the game again"));
        other.Restart();
        Play(other);
        Assert.Equal(mine, Money);
        other.Run(3);
        Assert.False(Says(other, Question));
    }
}
