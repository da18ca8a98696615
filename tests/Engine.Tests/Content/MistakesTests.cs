/*
 * Feeds faulty content to ContentFixture and checks the messages that Mistakes() returns, which
 * read "path(line,column): what is wrong" and often end with the nearest known name. Some tests
 * write tiny files of their own, others spoil one spot of the examples with Replace. None of them
 * calls Begin. They also pin down what is not reported, since a fault must not drag a row of
 * follow-up messages behind it.
 */
namespace Duskline.Engine.Tests.Content;

public class MistakesTests
{
    /// <summary>
    /// Lines and columns count from 1. In "text: Time: 3" the second colon is the 11th character,
    /// hence (1,11). Something left open is reported where it opens and not where the text ends:
    /// the bracket in "a: [1, 2" is at (1,4), although the trouble shows one line later.
    /// </summary>
    [Theory]
    [InlineData("a: [1, 2\nb: 3", "(1,4): '[' is never closed")]
    [InlineData("a: { x: [1, 2], y: 3\nb:\n  c: 3", "(1,4): '{' is never closed")]
    [InlineData("a: \"text\nb: 3", "(1,4): this quote is never closed")]
    [InlineData("text: Time: 3", "(1,11): a second ': ' in one line")]
    [InlineData("text: @home", "(1,7): a text cannot start with '@'; put it in quotes")]
    [InlineData("a: *x", "(1,4): text that starts with '*' needs quotes")]
    [InlineData("a: &x 1", "(1,4): text that starts with '&' needs quotes")]
    [InlineData("a: !x 1", "(1,4): text that starts with '!' needs quotes")]
    [InlineData("a:\n\tb: 1", ": lines are indented with spaces, not tabs")]
    [InlineData("a: 1\nb: one\n  two", "(2,4): this text runs on into the next line")]
    [InlineData("a: 1\nb: 2\na: 3", "(3,1): 'a' is here twice (first in line 1)")]
    [InlineData("a: 1\n---\nb: 2", "(2,1): '---' is not used")]
    [InlineData("a:\n  b: 1\n c: 2", "(3,2): this line fits neither")]
    public void Broken_text_is_one_mistake_with_its_place(string text, string expected)
    {
        using var content = new ContentFixture().Write("x.yaml", text);
        // Single is half of the test: whatever follows the broken spot must not add a second
        // message.
        var mistake = Assert.Single(content.Mistakes());
        // Checked apart from the expected text because the row about tabs gives no line and column
        // of its own.
        Assert.StartsWith("x.yaml(", mistake);
        Assert.Contains(expected, mistake);
    }

    [Fact]
    public void All_mistakes_come_at_once_with_place_and_nearest_name()
    {
        // Eight replacements make nine mistakes, as the one in corner_left.yaml is reported twice:
        // for the name it cannot find and for the removal of Cover B. Lamp.SetActive() with empty
        // brackets wants its argument from the event, and this event carries none. Without its
        // SphereCollider the head fails a reference that asks for a Collider.
        using var content = ContentFixture
            .Examples()
            .Replace("ui/hud.yaml", "at: [-40, 40]", "at: [-40, 40")
            .Replace(
                "levels/street/corner_left.yaml",
                "prefabName: people/soldier, CoverPoint: Cover A",
                "CoverPoint: Cover B"
            )
            .Replace("levels/street/street_1.yaml", "from: corner_left", "from: corner_lef")
            .Replace("people/soldier.yaml", "ShotTime", "ShotTme")
            .Replace(
                "people/soldier.yaml",
                "tag: EnemyHead, layer: Soldier, +SphereCollider: { radius: 0.12 }",
                "tag: EnemyHead"
            )
            .Replace("people/soldier.yaml", "Lamp.SetActive(true)", "Lamp.SetActive()")
            .Replace("people/difficulty.yaml", "GameDifficulty: 2", "GameDifficulty: hard")
            .Replace("scenes/Main.yaml", "color: FFD9B0", "color: Bonn");
        // The comparison includes the order, which is by path and then by line, so a new mistake
        // has to be put in its sorted place. The columns move when the example lines are edited.
        Assert.Equal(
            [
                "levels/street/corner_left.yaml(5,38): no object 'Cover B' in this template; did you mean 'Cover A'?",
                "levels/street/corner_left.yaml(7,1): cannot be removed: Corner left:PlayerTrigger._enemySpawnerDatas points to 'Corner left/Cover B'",
                "levels/street/street_1.yaml(10,20): no Template 'corner_lef'; did you mean 'corner_left'?",
                "people/difficulty.yaml(2,17): expected a whole number, got 'hard'",
                "people/soldier.yaml(8,79): SetActive needs a Boolean; this event gives none",
                "people/soldier.yaml(9,47): GoPointAndShot has no field 'ShotTme'; did you mean 'ShotTime'?",
                "people/soldier.yaml(12,23): 'Soldier/Body/Rig/pelvis/spine1/spine2/spine3/neck/head' has no Collider (it has no components)",
                "scenes/Main.yaml(7,45): expected a colour like FF6A2B or a name from the palette, got 'Bonn'; did you mean 'Bone'?",
                "ui/hud.yaml(19,38): '[' is never closed",
            ],
            content.Mistakes()
        );
    }

    [Fact]
    public void What_is_still_pointed_to_cannot_be_removed()
    {
        // bare inherits the spawn list of corner, which still points to Cover B, and so may not
        // remove it. corner_left removes the same object without a mistake because it writes a
        // list of its own that points to Cover A.
        using var content = ContentFixture
            .Examples()
            .Write("levels/street/bare.yaml", "template: Bare\nfrom: corner\n-/Cover B:\n");
        Assert.Equal(
            [
                "levels/street/bare.yaml(3,1): cannot be removed: Bare:PlayerTrigger._enemySpawnerDatas points to 'Bare/Cover B'",
            ],
            content.Mistakes()
        );
    }

    [Fact]
    public void Two_models_in_one_place_are_a_mistake()
    {
        using var content = ContentFixture
            .Examples()
            .Write("guns/own.yaml", "template: Own\nfrom: guns/rifle\nmodel: raider\n");
        Assert.StartsWith("guns/own.yaml(3,8): 'Own' has inherited a model already", Assert.Single(content.Mistakes()));
    }

    [Fact]
    public void Missing_template_is_the_only_mistake_about_what_it_would_have_brought()
    {
        // corner_left loses its base, so neither Cover A nor Cover B can be known in bare.
        // Complaints about those two lines would only repeat the missing template. The field Wrong
        // is still reported, since the class PlayerTrigger is enough to judge it.
        using var content = ContentFixture
            .Examples()
            .Replace("levels/street/corner_left.yaml", "from: corner", "from: cornr")
            .Write(
                "levels/street/bare.yaml",
                "template: Bare\nfrom: corner_left\n//Cover A: { at: [1, 0, 0] }\n-/Cover B:\nPlayerTrigger: { Wrong: 1 }\n"
            );
        Assert.Equal(
            [
                "levels/street/bare.yaml(5,18): PlayerTrigger has no field 'Wrong'",
                "levels/street/corner_left.yaml(2,7): no Template 'cornr'; did you mean 'corner'?",
            ],
            content.Mistakes()
        );
    }

    /// <summary>
    /// Each row becomes the text below "template: Thing" and may run over several lines. A leading
    /// + is refused where nothing is inherited, because there is nothing to tell an addition from.
    /// isDead is refused for its [State] mark, and Twin because two objects of that name lie at
    /// different paths. "from: thing" works as a loop since the file's own key is thing.
    /// </summary>
    [Theory]
    [InlineData("+/New:", "only what comes from a template or model")]
    [InlineData("Gunn:", "no component class 'Gunn'; did you mean 'Gun'?")]
    [InlineData("Gun: { magazineSize:3 }", "write 'magazineSize: 3', with a blank after the colon")]
    [InlineData(
        "EnemyController: { isDead: true }",
        "EnemyController.isDead is filled by play, not by content"
    )]
    [InlineData("GoPointAndShot: { enabled: yes }", "expected true or false, got 'yes'")]
    [InlineData(
        "Gun: { muzzle: Twin }\n/A: { /Twin: }\n/B: { /Twin: }",
        "'Twin' could be Thing/A/Twin or Thing/B/Twin"
    )]
    [InlineData("from: thing", "'thing' contains itself")]
    [InlineData("layer: Solder", "no layer 'Solder'; did you mean 'Soldier'?")]
    [InlineData("aktive: false", "unknown word 'aktive'; did you mean 'active'?")]
    [InlineData(
        "KVR_Health: { AfterInitialized: .SetActiv(true) }",
        "has no operation 'SetActiv'; did you mean 'SetActive'?"
    )]
    public void Wrong_object_names_its_fault(string line, string expected)
    {
        // The layer table gives "Solder" a near name to suggest. It is present for the other rows
        // too, and must add no mistake of its own there.
        using var content = new ContentFixture()
            .Write("layers.yaml", "asset: LayerTable\nnames: { 0: Default, 8: Soldier }\n")
            .Write("thing.yaml", $"template: Thing\n{line}\n");
        Assert.Contains(expected, Assert.Single(content.Mistakes()));
    }

    [Fact]
    public void Keys_that_differ_only_in_case_or_ending_are_refused()
    {
        // A key is the path without its ending and regardless of case, so these three files want
        // the same one. Two mistakes are expected for three files, not three.
        using var content = new ContentFixture()
            .Write("Gun.yaml", "template: Gun")
            .Write("gun.yaml", "template: Gun")
            .Write("gun.noise", "");
        // Makes .noise an ending that stands for an asset, and has to happen before Mistakes()
        // looks at the files.
        FileAssets.Register(".noise", _ => new Noise());
        Assert.Equal(2, content.Mistakes().Count(mistake => mistake.Contains("names two assets")));
    }
}
