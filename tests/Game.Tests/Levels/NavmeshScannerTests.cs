using System.Numerics;

namespace Duskline.Game.Tests.Levels;

public class NavmeshScannerTests
{
    static NavmeshScanner Scanner(TestHost game)
    {
        var scanner = World.New("Scanner").Add<NavmeshScanner>();
        scanner.target = World.New("Soldier");
        game.Frames(1);
        scanner.TryBindGraph();
        scanner.logTileShiftDelta = true;
        return scanner;
    }

    [Theory]
    [InlineData(6, 0)]
    [InlineData(7, 1)]
    [InlineData(-7, -1)]
    [InlineData(25, 2)]
    public void Window_follows_by_whole_tiles(float away, int tiles)
    {
        var graph = new NavWindow { TileSize = 10, Centre = new(100, 0, 0) };
        Assert.Equal((tiles, 0), NavmeshScanner.RecastGraphTileShift(graph, new(100 + away, 5, 0)));
        graph.Turn = Maths.FromEuler(0, 90, 0); // its z is the world's x
        Assert.Equal((0, tiles), NavmeshScanner.RecastGraphTileShift(graph, new(100 + away, 5, 0)));
    }

    [Theory]
    [InlineData(2, -3, "(2, -3)", "(2, 0)")]
    [InlineData(3, 3, "(3, 3)", "(0, 3)")]
    [InlineData(0, 2, "(0, 2)")]
    [InlineData(9, 1, "(9, 1)")] // nothing of it stays in place
    public void Longer_way_first_and_one_at_a_time(int x, int z, params string[] shifts)
    {
        using var plain = new InCulture("");
        using var game = new TestHost();
        var scanner = Scanner(game);
        var graph = scanner.graph!;
        var goal = new Vector3(x, 0, z) * graph.TileSize;
        Nav.Add(new(-90, 0, -90), new(90, 0, 90));
        scanner.target!.Position = goal;
        game.Until(() => graph.Centre == goal && !scanner.updatingGraph, 20);
        game.Frames(5);
        Assert.Equal(
            shifts.Select(shift => $"NavmeshScanner: shifting recast graph tiles by delta {shift}"),
            game.Log.Lines.Select(line => line.Text).Where(line => line.Contains("delta"))
        );
    }

    [Fact]
    public void Switched_off_it_stands_still()
    {
        using var game = new TestHost();
        var scanner = Scanner(game);
        scanner.target!.Position = new(0, 0, 24);
        scanner.UpdateGraph(asynchronous: false);
        Assert.Equal((new Vector3(0, 0, 24), false), (scanner.graph!.Centre, scanner.updatingGraph));
        scanner.target.Position = new(48, 0, 96);
        scanner.UpdateGraph(asynchronous: true);
        scanner.Enabled = false;
        Assert.Equal((new Vector3(0, 0, 96), false), (scanner.graph.Centre, scanner.updatingGraph));
        Assert.Throws<InvalidOperationException>(scanner.UpdateGraph);
    }

    [Fact]
    public void A_graph_that_does_not_exist_is_named()
    {
        using var game = new TestHost();
        Nav.Graphs.AddRange([null, new()]);
        var scanner = World.New("Scanner").Add<NavmeshScanner>();
        foreach (int index in (int[])[5, 1])
        {
            scanner.graphIndex = index;
            game.Log.Expect(index == 5 ? "graphIndex 5 is out of range (0..2)" : "index 1 is null");
            scanner.TryBindGraph();
            Assert.Null(scanner.graph);
        }
    }
}
