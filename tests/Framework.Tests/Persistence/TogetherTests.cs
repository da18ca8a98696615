namespace Duskline.Framework.Tests;

/// <summary>Goods and the mark that they were given.</summary>
public sealed class TogetherTests
{
    [Fact]
    public void The_file_gets_all_of_it_or_nothing()
    {
        var files = new WatchedStore();
        using var game = new TestHost();
        Files.Use(files);
        PlayerPrefsKVR.SetInt("gold", 10);
        Assert.True(PlayerPrefsKVR.Save());
        int before = files.Writes;
        PlayerPrefsKVR.Together(() =>
        {
            PlayerPrefsKVR.SetInt("gold", 60);
            // Long enough for the writer in the background to come by.
            Thread.Sleep(400);
            Assert.False(PlayerPrefsKVR.Save());
            Assert.Equal(before, files.Writes);
            PlayerPrefsKVR.Together(() => PlayerPrefsKVR.SetBool("given", true));
        });
        Assert.True(files.Writes > before);

        game.Restart();
        Files.Use(files);
        Assert.Equal((60, true), (PlayerPrefsKVR.GetInt("gold", 0), PlayerPrefsKVR.GetBool("given", false)));
    }

    [Fact]
    public void An_action_that_fails_leaves_nothing_behind()
    {
        using var game = new TestHost();
        PlayerPrefsKVR.SetInt("gold", 10);
        PlayerPrefsKVR.SetInt("chest", 1);
        PlayerPrefsKVR.Together(() =>
        {
            PlayerPrefsKVR.SetInt("kept", 1);
            Assert.Throws<InvalidOperationException>(() =>
                PlayerPrefsKVR.Together(() =>
                {
                    PlayerPrefsKVR.SetInt("gold", 60);
                    PlayerPrefsKVR.SetInt("gold", 70);
                    PlayerPrefsKVR.DeleteKey("chest");
                    PlayerPrefsKVR.SetBool("given", true);
                    throw new InvalidOperationException();
                })
            );
        });
        Assert.Equal((10, 1), (PlayerPrefsKVR.GetInt("gold", 0), PlayerPrefsKVR.GetInt("chest", 0)));
        Assert.False(PlayerPrefsKVR.HasKey("given"));
        Assert.Equal(["I_gold", "I_kept", "I_chest"], PlayerPrefsKVR.GetAllKeys());
    }

    [Fact]
    public void A_refused_save_says_so()
    {
        var files = new WatchedStore();
        using var game = new TestHost();
        Files.Use(files);
        PlayerPrefsKVR.SetInt("gold", 10);
        files.FailingWrites = int.MaxValue;
        Assert.False(PlayerPrefsKVR.Save());
        files.FailingWrites = 0;
        Assert.True(PlayerPrefsKVR.Save());
    }
}
