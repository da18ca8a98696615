/*
 * Checks the way of a sheet from CSV text into typed rows, and from there into YAML content.
 * ShopTable.Sync reads through ReadSheets in the running game, while ImportCommand writes the rows
 * into content files that Assets then loads. Both use the same Sheet text, put into a temporary
 * folder of the test's own.
 */
namespace Duskline.Framework.Tests;

/// <summary>A table as authors keep it.</summary>
public sealed class ShopTable : Asset
{
    public string sheetId = "";
    public string note = "";
    public List<Row> rows = [];

    /// <summary>
    /// The fields bear the names of the sheet's columns, and their types cover the conversions
    /// under test.
    /// </summary>
    public sealed class Row
    {
        public string name = "";
        public float price;
        public UnlockType unlock;
        public Vector3 place;
        public List<int> costs = [];
        public string[] tags = [];
        public Color colour;
    }

    /// <summary>
    /// The rows are replaced only when the read hands some over, so a failed one leaves the old
    /// rows alone.
    /// </summary>
    public void Sync() => ReadSheets.FillData<Row>(sheetId, "0", read => rows = read);
}

public sealed class SheetTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("duskline-sheets-").FullName;

    public void Dispose()
    {
        // Reset before the folder goes, so that later tests don't look for content in a deleted
        // place.
        ContentFolder.Path = null;
        Directory.Delete(folder, recursive: true);
    }

    string Put(string name, string text)
    {
        var path = Path.Combine(folder, name);
        File.WriteAllText(path, text);
        return path;
    }

    /// <summary>
    /// Two rows count. The line of types under the headings is skipped, and the first line without
    /// a name ends the table, so "after the end" is not read. Quotes guard a comma, a doubled quote
    /// stands for one, line ends are mixed, and the column Unknown has no field.
    /// </summary>
    const string Sheet =
        "name,price,unlock,place,costs,tags,colour,Unknown\n"
        + "text,number,,,,,,\r\n"
        + "\"Rifle, long\",\"1.5\",Gem,\"(1.5,2,3)\",10;20;30,a;;b,#F00,x\n"
        + "\"Say \"\"hi\"\"\",2,,,,,,\n"
        + ",9,,,,,,\n"
        + "after the end,9,,,,,,";

    /// <summary>
    /// In German a point groups digits, so "1.5" must not be read by the language of the machine.
    /// </summary>
    [Theory]
    [InlineData("de-DE")]
    [InlineData("en-US")]
    public void Rows_are_read_as_authors_see_them(string language)
    {
        using var culture = new InCulture(language);
        using var game = new TestHost();
        var table = new ShopTable { sheetId = Put("shop.csv", Sheet) };
        table.Sync();

        Assert.Equal(["Rifle, long", "Say \"hi\""], table.rows.Select(row => row.name));
        var rifle = table.rows[0];
        Assert.Equal(
            (1.5f, UnlockType.Gem, new Vector3(1.5f, 2, 3)),
            (rifle.price, rifle.unlock, rifle.place)
        );
        Assert.Equal([10, 20, 30], rifle.costs);
        // The empty piece in "a;;b" is dropped.
        Assert.Equal(["a", "b"], rifle.tags);
        Assert.Equal(new Color(1, 0, 0, 1), rifle.colour);
    }

    [Theory]
    [InlineData("<html>Please sign in</html>", "web page")]
    [InlineData("name\nx", "no rows")]
    [InlineData("http://127.0.0.1:9/none", "Cannot read http:")]
    [InlineData("mistyped.csv", "Cannot read mistyped.csv")]
    [InlineData("no/such/sheet", "Cannot read no/such/sheet")]
    public void A_useless_answer_leaves_the_old_rows(string answer, string says)
    {
        using var game = new TestHost();
        game.Log.Expect(says);
        var table = new ShopTable { rows = [new()] };
        // Where the message starts with "Cannot", the text is itself the address that can't be
        // read. Otherwise it is the content of a file that can be read but is of no use.
        table.sheetId = says.StartsWith("Cannot") ? answer : Put("bad.csv", answer);
        table.Sync();
        Assert.Single(table.rows);
    }

    [Fact]
    public void The_command_rewrites_only_what_the_sheet_says()
    {
        Put(
            "shop.yaml",
            "asset: ShopTable\nnote: kept as it is     # with its comment\nrows:\n  - { name: old }\n"
        );
        Put("shops.yaml", "assets: ShopTable\nFirst:\n  rows: []\n  note: one\nSecond:\n  note: two\n");
        ContentFolder.Path = folder;
        var sheet = Put("shop.csv", Sheet);

        Assert.Equal(0, ImportCommand.Run(["shop", sheet]));
        // Names one asset of a file that holds several. Its neighbour Second must come through
        // unchanged.
        Assert.Equal(0, ImportCommand.Run(["shops/First", sheet]));
        // A second folder: the text of one is read once per process.
        var again = Directory.CreateDirectory(Path.Combine(folder, "again")).FullName;
        foreach (var file in (string[])["shop.yaml", "shops.yaml"])
            File.Copy(Path.Combine(folder, file), Path.Combine(again, file));
        ContentFolder.Path = again;

        // Compared with its spaces and comment, since the command may replace the rows but not
        // write the file anew from the loaded asset.
        Assert.Contains(
            "note: kept as it is     # with its comment\n",
            File.ReadAllText(Path.Combine(folder, "shop.yaml"))
        );
        using var game = new TestHost();
        foreach (var key in (string[])["shop", "shops/First"])
        {
            var read = Assets.Load<ShopTable>(key)!;
            Assert.Equal(["Rifle, long", "Say \"hi\""], read.rows.Select(row => row.name));
            Assert.Equal([10, 20, 30], read.rows[0].costs);
            Assert.Equal(new Color(1, 0, 0, 1), read.rows[0].colour);
        }
        // First got new rows but keeps its own note.
        Assert.Equal("one", Assets.Load<ShopTable>("shops/First")!.note);
        Assert.Equal("two", Assets.Load<ShopTable>("shops/Second")!.note);
    }
}
