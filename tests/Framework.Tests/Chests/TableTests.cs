using quillmoor.chestsytem.runtime;
using Rarity = quillmoor.chestsytem.runtime.KVR_ChestsManager.Rarity;

namespace Duskline.Tests.Chests;

public class TableTests
{
    const string Columns =
        "chestID,contentNames,contentAmounts,contentChances,timerInMinutes,intervalRequireRV,Rarity,contentOpenAmount\nnotes\n";

    static void Read(KVR_ChestDataRemoteReader reader, params string[] sheets)
    {
        var files = sheets.Select(_ => Path.GetTempFileName()).ToList();
        for (var i = 0; i < sheets.Length; i++)
            File.WriteAllText(files[i], Columns + sheets[i]);
        reader.SheetInfos = files.ConvertAll(file => new SheetInfo { sheetId = file });
        try
        {
            reader.Sync();
        }
        finally
        {
            files.ForEach(File.Delete);
        }
    }

    [Fact]
    public void Designers_sheets_fill_a_variant_each_and_a_mistake_in_one_changes_nothing()
    {
        using var screen = new ChestScreen();
        var reader = Assets.Load<KVR_ChestDataRemoteReader>("chests/table")!;
        var all = reader.allChestDatas!;
        const string First = "0,Money,50,,5,TRUE,Common,\n";
        screen.Game.Log.Expect("The sheet has 1 rows for the 5 chests of all");
        screen.Game.Log.Expect("The sheet has 1 rows for the 5 chests of all");
        Read(reader, First, "0,Money_Gem_Food,100_5_1,70_20_10,7,True,legendary,2\n");
        all.AssignABTestValue(1);
        var crate = screen.Kind("field_crate");
        Assert.Equal(
            [("Money", 100, 70), ("Food", 1, 10)],
            crate.Contents.Select(c => (c.Name, c.Amount, c.DropRate))
        );
        Assert.Equal(
            (7, true, Rarity.Common, 2),
            (crate.timerInMinutes, crate.intervalRequireRV, crate.rarity, crate.contentOpenAmount)
        );

        var before = all.PossibleChestDatas;
        screen.Game.Log.Expect("The sheet has 1 rows for the 5 chests of all");
        screen.Game.Log.Expect("The sheet holds no rows");
        Read(reader, First, "");
        screen.Game.Log.Expect("The sheet has 1 rows for the 5 chests of all");
        Assert.Throws<FormatException>(() => Read(reader, First, "0,Money_Food,100,,7,TRUE,Rare,\n"));
        Assert.Same(before, all.PossibleChestDatas);
    }
}
