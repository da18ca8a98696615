/*
 * Writes small content files into a fixture and checks how each notation turns into field values,
 * event calls and object trees. Bell has fields of many kinds, and its methods log to Heard, so
 * that authored calls can be read back in order; Tally is an asset that such a call can change.
 * The first test instantiates a template, while the second looks straight at the Root of templates
 * that inherit from one another.
 */
namespace Duskline.Engine.Tests.Content;

public class GrammarTests
{
    sealed class Bell : Component
    {
        /// <summary>
        /// [Main] marks the field that a bare value goes to: "Bell: ding" sets Sound to "ding".
        /// </summary>
        [Main]
        public string Sound = "";
        public Curve? Fade;
        public Color Tint;
        public Quaternion Lean;
        /// <summary>
        /// Starts at 5 so that the test can tell a written ~, which makes it null, from a field
        /// that was passed over.
        /// </summary>
        public int? Limit = 5;
        /// <summary>
        /// Starts with Tea to show that a written dictionary is merged: { Cake: 3 } leaves Tea and
        /// Cake.
        /// </summary>
        public Dictionary<string, int> Prices = new() { ["Tea"] = 1 };
        public BoxCollider? Small;
        public Bell? Other;
        public SceneEvent<(int Amount, string Name)> Rung = new();

        [State]
        public List<string> Heard = [];

        public void Hear(int amount, string name) => Heard.Add($"{amount} {name}");

        public void Say(string text) => Heard.Add(text);

        /// <summary>
        /// Called as Count() it logs 3, not the 4 the event carries, so here the default is used in
        /// place of the event's first value; Count(7) logs 7.
        /// </summary>
        public void Count(int amount = 3) => Heard.Add($"{amount}");
    }

    sealed class Tally : Asset
    {
        public int Value;

        public void Add(int amount) => Value += amount;
    }

    [Fact]
    public void Values_are_read_by_the_type_of_their_field()
    {
        using var content = new ContentFixture()
            .Write("palette.yaml", "asset: Palette\ncolours: { Ink: 000000 }\n")
            .Write("tallies.yaml", "assets: Tally\nrings: { value: 1 }\n")
            .Write(
                "bell.yaml",
                """
                template: Bell
                turn: 90
                scale: 2
                BoxCollider:
                  - { size: [1, 1, 1] }
                  - { size: [2, 2, 2], enabled: false }
                Bell:
                  fade: [[0, 0], [1, 1, 2]]
                  tint: Ink 50%
                  lean: [0, 180, 0]
                  limit: ~
                  prices: { Cake: 3 }
                  small: .
                  other: Twin
                  rung: [Bell.Hear(), "Bell.Say(a, b)", Twin.Count(), Twin.Count(7), Twin.SetActive(0), rings.Add(2)]
                /Twin: { Bell: ding }
                """
            )
            .Begin();
        Assert.Equal([], content.Check());
        var bell = Assets.Load<Template>("bell")!.Instantiate().Get<Bell>()!;
        // A single number for turn is degrees about Y, and a single scale also reaches Y. The
        // angle is rounded because it is read back from a rotation.
        Assert.Equal((90, 2), (MathF.Round(bell.Object.Euler.Y), bell.Object.LocalScale.Y));
        // The third number of a key is its slope, here 2 in [1, 1, 2].
        Assert.Equal((1, 2), (bell.Fade!.At(1), bell.Fade.Keys[1].Slope));
        Assert.Equal(new Color(0, 0, 0, 0.5f), bell.Tint);
        // Half a turn about Y sends forward from +Z to -Z, which proves that the three numbers are
        // read as degrees.
        Assert.Equal(-1, Vector3.Transform(Vector3.UnitZ, bell.Lean).Z, 0.001f);
        Assert.Null(bell.Limit);
        Assert.Equal(["Tea", "Cake"], bell.Prices.Keys);
        // The dot means the bell's own object. It has two BoxColliders, and the enabled one shows
        // that the first was taken.
        Assert.True(bell.Small!.Enabled);
        Assert.Equal("ding", bell.Other!.Sound);

        // Hear() with empty brackets takes both values from the event, while Say has its own text,
        // whose comma does not split it because of the quotes. SetActive(0) reads 0 as false.
        bell.Rung.Raise((4, "times"));
        Assert.Equal(["4 times", "a, b"], bell.Heard);
        Assert.Equal(["3", "7"], bell.Other.Heard);
        Assert.False(bell.Other.Object.ActiveSelf);
        Assert.Equal(3, Assets.Load<Tally>("tallies/rings")!.Value); // shared by all who name it
    }

    [Fact]
    public void Variant_adds_changes_and_removes_at_any_depth()
    {
        using var content = new ContentFixture()
            .Write(
                "base.yaml",
                "template: Base\nBody:\nLight: { range: 1 }\n/A: { /B: { Light: { range: 2, intensity: 3 } } }\n/C:\n"
            )
            .Write(
                "more.yaml",
                "template: More\nfrom: base\n-Body:\n+Outline: 2\n//B: { Light: { range: 5 }, +/D: { tag: x } }\n-/C:\n"
            )
            .Write("most.yaml", "template: Most\nfrom: more\n-//D:\n/A: { active: false }\n")
            .Begin();
        Assert.Equal([], content.Check());
        var more = Assets.Load<Template>("more")!.Root;
        var light = more.FindBelow("B").OrNull()!.Get<Light>()!;
        // Range comes from the variant and intensity from the base: writing one field of an
        // inherited component leaves its others alone.
        Assert.Equal((5, 3), (light.Range, light.Intensity));
        Assert.Equal(["A", "B", "D"], Names(more));
        Assert.Equal(
            (false, true, 2),
            (more.Get<Body>().Alive(), more.Get<Light>().Alive(), more.Get<Outline>()!.Width)
        );
        var most = Assets.Load<Template>("most")!.Root;
        // Three templates deep, -//D: removes an object that the middle one added below B,
        // wherever it sits in the tree.
        Assert.Equal(["A", "B"], Names(most));
        Assert.False(most.Child("A").OrNull()!.ActiveSelf);
    }

    /// <summary>
    /// Depth first, each child ahead of its own children, without the name of the starting object:
    /// A holding B holding D gives A, B, D.
    /// </summary>
    static IEnumerable<string> Names(SceneObject of) =>
        of.Children.SelectMany(child => Names(child).Prepend(child.Name));
}
