/*
 * Checks how Json writes objects, reads them back and walks loose text as a tree. Record mixes
 * field kinds that are written with kinds that are left out, and Written is the exact text
 * expected for a fresh one. Reading starts from the defaults of the class, so those defaults are
 * part of what the tests compare.
 */
using System.Text.Json;

namespace Duskline.Engine.Tests;

public class JsonTests
{
    enum Mood
    {
        Calm,
        Angry,
    }

    sealed class Inner
    {
        public float Share = 0.1f;
    }

    sealed class Record
    {
        public string? Name;
        public List<string>? Lines;

        [Authored]
        int hidden = 4;
        /// <summary>
        /// Private and without the attribute, so it is not written, unlike hidden.
        /// </summary>
        int unseen = 5;
        public Mood Mood = Mood.Angry;
        /// <summary>
        /// This is 2 to the power of 53 plus 1, which a double cannot hold; going through one would
        /// change the last digit.
        /// </summary>
        public long Stamp = 9007199254740993;
        public Inner Inner = new();
        public int[] Numbers = [1, 2];
        public HashSet<int> Set = [1];
        public Dictionary<string, object> Map = new() { ["a"] = 1 };
        public AssetRef<Template> Template = new("x");

        public int Sum => hidden + unseen;
    }

    /// <summary>
    /// Null text and null list become empty ones, the enum its number. Set, Map, Template and the
    /// property Sum are left out.
    /// </summary>
    const string Written =
        """{"Name":"","Lines":[],"hidden":4,"Mood":1,"Stamp":9007199254740993,"Inner":{"Share":0.1},"Numbers":[1,2]}""";

    [Fact]
    public void Records_are_written_field_by_field() => Assert.Equal(Written, Json.Write(new Record()));

    [Fact]
    public void Reading_keeps_what_the_text_does_not_mention()
    {
        var read = Json.Read<Record>(
            """{"Name":"Zoë","unknown":[{}],"hidden":6,"Stamp":-5,"Numbers":null,"Mood":0}"""
        );
        // Sum is 11 from the hidden 6 that was read and the unseen 5 that stayed.
        Assert.Equal(("Zoë", 11, -5, Mood.Calm), (read.Name, read.Sum, read.Stamp, read.Mood));
        Assert.Equal([1, 2], read.Numbers);
        Assert.Equal(Written, Json.Write(Json.Read<Record>(Written)));
    }

    [Theory]
    [InlineData("{")]
    [InlineData("null")]
    [InlineData("""{"Name":5}""")]
    [InlineData("""{"Mood":"Bored"}""")]
    [InlineData("""{"Numbers":{"a":1}}""")]
    public void Bad_text_throws(string text) =>
        Assert.ThrowsAny<JsonException>(() => Json.Read<Record>(text));

    [Fact]
    public void Tree_walks_through_what_is_missing_and_into_texts()
    {
        var tree = Json.Tree("""{"a":{"b":[1,{"c":"{\"d\":2.5}"}]},"on":true}""");
        // "c" holds a text that is itself JSON, and the index goes straight into it.
        Assert.Equal(2.5, tree["a"]["b"][1]["c"]["d"].Number);
        Assert.Equal(
            ("", 0d, false),
            (tree["x"][3]["y"].Text, tree["a"]["z"].Number, tree["a"]["b"][7].Exists)
        );
        Assert.True(tree["on"].Flag);
        Assert.Equal(["a", "on"], tree.Members.Select(member => member.Name));
    }
}
