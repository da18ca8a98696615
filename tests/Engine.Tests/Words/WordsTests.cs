/*
 * Checks how Words finds, fills in and formats text in the chosen language, using small word files
 * written to a ContentFixture. Tests that need a game call Use() before they create the TestHost,
 * so that the content is in place when the host starts. The language is reached through the static
 * Words, and labels bound to a term change with it. The last test starts no game and reads the
 * fixture's list of mistakes instead.
 */
using Duskline.Engine.Tests.Content;

namespace Duskline.Engine.Tests;

public class WordsTests
{
    /// <summary>
    /// The two files differ on purpose: English leaves Play empty and has a term that German lacks,
    /// so both fallbacks can be seen. The label starts as "Old", so "Level 3" proves that the
    /// binding has replaced it.
    /// </summary>
    static ContentFixture TwoLanguages() =>
        new ContentFixture()
            .Write("words/de.yaml", "words: German\nFonts: body\nLevel: Stufe {[level]}\nPlay: Spielen\n")
            .Write(
                "words/en.yaml",
                "words: English\nFonts: ~\nLevel: Level {[level]}\nPlay: ~\nOnly here: yes\n"
            )
            .Write(
                "label.yaml",
                "template: Label\nRect:\nText: Old\nTextBinding: Level\nTextParameters: { values: { level: 3 } }\n"
            );

    [Fact]
    public void Labels_follow_the_language_and_the_choice_is_kept()
    {
        using var content = TwoLanguages().Use();
        using var game = new TestHost();
        var label = Assets.Load<Template>("label")!.Instantiate().Get<Text>()!;
        // English comes first although de.yaml was written first.
        Assert.Equal(["English", "German"], Words.Languages);
        Assert.Equal(("English", "Level 3"), (Words.Language, label.Text));

        Words.Set("German");
        Assert.Equal("Stufe 3", label.Text);
        // An unknown language changes nothing and does not throw.
        Words.Set("Klingon");
        Assert.Equal("German", Words.Language);

        game.Restart();
        Assert.Equal("German", Words.Language);
    }

    [Fact]
    public void Numbers_follow_the_language_and_dates_the_machine()
    {
        var noon = new DateTime(2026, 3, 4, 12, 0, 0);
        // Formatted before a game exists, so it holds the machine's own format to compare with
        // during and after the game.
        string date = noon.ToString("G");
        using var content = TwoLanguages().Use();
        using (var game = new TestHost())
        {
            Assert.Equal(("English", "3,000 2.5"), (Words.Language, $"{3000:N0} {2.5f}"));
            Words.Set("German");
            Assert.Equal("3.000 2,5", $"{3000:N0} {2.5f}");
            // A pool thread must format the German way too; setting the culture of the main thread
            // alone would not pass.
            Assert.Equal("2,5", Task.Run(() => $"{2.5f}").Result);
            Assert.Equal(date, noon.ToString("G"));
        }
        Assert.Equal(date, noon.ToString("G"));
    }

    [Fact]
    public void Term_is_raw_text_or_itself_or_the_English_one()
    {
        using var content = TwoLanguages().Use();
        using var game = new TestHost();
        // Play is known but empty in English, so the term itself comes back; an unknown term gives
        // null.
        Assert.Equal(
            ["Level {[level]}", "Play", null],
            [Words.Find("Level"), Words.Find("Play"), Words.Find("Nothing")]
        );
        Words.Set("German");
        Assert.Equal(["yes", null], [Words.Find("Only here"), Words.Find("Nothing")]);
    }

    [Fact]
    public void Raw_text_written_back_is_filled_in_before_it_is_shown()
    {
        using var content = TwoLanguages().Use();
        using var game = new TestHost();
        var label = World.New("Label").Add<Text>();
        label.Object.Add<TextParameters>().Set("level", "7");
        label.Object.Add<TextBinding>().Term = "Level";
        Assert.Equal("Level 7", label.Text);
        // Find gives "Level {[level]}" with its placeholder, and the assignment overwrites the
        // filled-in text. The next frame puts the 7 in again.
        label.Text = Words.Find("Level")!;
        game.Frames(1);
        Assert.Equal("Level 7", label.Text);
    }

    [Fact]
    public void Translations_that_do_not_fit_the_original_are_mistakes()
    {
        using var content = new ContentFixture()
            .Write("en.yaml", "words: English\nLevel: Level {[level]}\n")
            .Write("label.yaml", "template: Label\nTextBinding: Levl\n")
            .Write("xx.yaml", "words: Other\nLevel: L {[leve]}\nLevl: a\nBoss: 头\n");
        // The numbers are line and column, both from 1: in "TextBinding: Levl" the value begins at
        // column 14. A near miss such as Levl gets a suggestion, Boss gets none.
        Assert.Equal(
            [
                "label.yaml(2,14): no term 'Levl' in the words; did you mean 'Level'?",
                "xx.yaml(2,8): expected the names {[level]} as in English, got {[leve]}",
                "xx.yaml(3,7): Other has the term 'Levl', English has not; did you mean 'Level'?",
                "xx.yaml(4,7): Other has the term 'Boss', English has not",
            ],
            content.Mistakes()
        );
    }
}
