namespace Duskline.Framework.Tests;

/// <summary>A game can be killed between any two changes of the player's progress.</summary>
static class EveryEnd
{
    /// <summary>Plays, and says what would lie on the disk after each single change, and before the first.</summary>
    public static List<MemoryStore> Of(TestHost game, Action play)
    {
        var ends = new List<MemoryStore>();
        JsonStore.Settled += Keep;
        try
        {
            Keep();
            play();
        }
        finally
        {
            JsonStore.Settled -= Keep;
        }
        return ends;

        void Keep()
        {
            PlayerPrefsKVR.Save();
            ends.Add(game.Disk.Fork());
        }
    }
}
