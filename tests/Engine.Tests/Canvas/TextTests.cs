namespace Duskline.Engine.Tests;

public class TextTests
{
    static Text Write(Page page, string words, float width = 2000, float size = 24)
    {
        var text = page.Add("Words", null, Anchor.Center, 0, 0, width, 60).Object.Add<Text>();
        (text.Text, text.Size) = (words, size);
        return text;
    }

    static float Width(Page page, string words, Action<Text>? change = null)
    {
        var text = Write(page, words);
        change?.Invoke(text);
        return text.Wanted(0).X;
    }

    [Fact]
    public void Tags_change_the_look_and_unknown_ones_print()
    {
        using var page = new Page();
        float plain = Width(page, "Ammo 30");
        Assert.Equal(plain, Width(page, "<color=#FF6A2B>Ammo</color> <color=red>30</color>"), 1f);
        Assert.True(Width(page, "<size=200%>Ammo 30</size>") > 1.9f * plain);
        Assert.True(Width(page, "Ammo <30>") > plain);
        Assert.True(Width(page, TextBase.Escape("<b>Ammo 30</b>")) > 1.5f * plain);
        Assert.Equal(
            Width(page, "111", t => t.Tab = true),
            Width(page, "808", t => t.Tab = true),
            0.01f
        );
        Assert.NotEqual(Width(page, "111"), Width(page, "808"));
    }

    [Theory]
    [InlineData("Съешь же ещё этих булок")]
    [InlineData("Ξεσκεπάζω την ψυχοφθόρα")]
    [InlineData("Überstürzte Flucht, ça où ñ ẤŘ ∞")]
    public void All_languages_of_the_game_have_letters(string words)
    {
        foreach (string face in new[] { "display", "label", "body" })
            foreach (char letter in words)
                Assert.True(FontFace.Find(face).Font.Has(letter), $"{face} lacks {letter}");
    }

    [Fact]
    public void Long_translation_shrinks_and_a_link_is_found_under_the_finger()
    {
        using var page = new Page();
        var text = Write(page, "Mehr Munition kaufen", 120);
        text.MinSize = 12;
        Assert.InRange(text.ShownSize, 12, 20);

        var terms = Write(page, "I accept the <link=\"terms\">terms of use</link> and more", 600);
        float start = 660 + terms.Wanted(0).X * 0;
        float link = start + Width(page, "I accept the t");
        Assert.Equal("terms", terms.LinkAt(new(link, 540)));
        Assert.Null(terms.LinkAt(new(start + 10, 540)));
        Assert.Null(terms.LinkAt(new(link, 600)));
    }

    [Fact]
    public void Whole_screens_are_drawn_without_a_window_and_within_it()
    {
        using var page = new Page();
        var text = Write(page, "Level <b>12</b>");
        var list = page.Game.World.System<CanvasSystem>().Draw();
        Assert.Equal(7 * 4, list.Count);
        Assert.All(list.Vertices[..list.Count], v => Assert.InRange(v.Position.Y, 520, 560));
        text.Enabled = false;
        Assert.Equal(0, page.Game.World.System<CanvasSystem>().Draw().Count);
    }

    [Fact]
    public void Fonts_that_only_this_player_has_are_found()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "other systems tell their fonts themselves");
        const string variable = "XDG_DATA_HOME";
        string? before = Environment.GetEnvironmentVariable(variable);
        var home = Directory.CreateTempSubdirectory("duskline-fonts-");
        try
        {
            var own = Path.Combine(home.CreateSubdirectory("fonts/truetype").FullName, "Own.ttf");
            File.WriteAllText(own, "");
            Environment.SetEnvironmentVariable(variable, home.FullName);
            Assert.Contains(own, SystemFonts.Files());
        }
        finally
        {
            Environment.SetEnvironmentVariable(variable, before);
            home.Delete(true);
        }
    }

    [Fact]
    public void Letters_of_a_font_are_known_while_it_is_closed()
    {
        var folder = new DirectoryInfo("/usr/share/fonts");
        var file = folder.Exists ? folder.EnumerateFiles("*.ttf", SearchOption.AllDirectories).FirstOrDefault() : null;
        Assert.SkipWhen(file is null, "this machine has no fonts");
        var letters = SystemFonts.LettersIn(file.FullName);
        using var font = new SkiaSharp.SKFont(SkiaSharp.SKTypeface.FromFile(file.FullName));
        for (int letter = ' '; letter < 0x20000; letter++)
            if (font.GetGlyph(letter) != 0)
                Assert.Contains(letters, row => letter >= row.First && letter <= row.Last);
    }
}
