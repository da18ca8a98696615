/*
 * Checks where rectangles end up, by anchor, in columns, rows and grids, when moved by code and
 * when the window turns upright. Each test builds its own page, 1920 by 1080 units with the origin
 * at the bottom left, and compares boxes of left, bottom, width and height. Many read a box
 * straight after a change without running a frame, so the layout has to be up to date whenever it
 * is asked for.
 */
namespace Duskline.Engine.Tests;

public class LayoutTests
{
    /// <summary>
    /// Offsets run from the anchor, up and to the right. TopLeft with y = -20 and height 50 has its
    /// bottom at 1080 - 20 - 50 = 1010. Along a stretched side the size is added to that of the
    /// parent: -200 gives 1920 - 200 = 1720, with 100 free on each side.
    /// </summary>
    [Theory]
    [InlineData(Anchor.TopLeft, 10, -20, 100, 50, 10, 1010, 100, 50)]
    [InlineData(Anchor.Center, 0, 0, 100, 50, 910, 515, 100, 50)]
    [InlineData(Anchor.BottomRight, -56, 44, 100, 50, 1764, 44, 100, 50)]
    [InlineData(Anchor.Fill, 0, 0, 0, 0, 0, 0, 1920, 1080)]
    [InlineData(Anchor.AlongTop, 0, -10, -200, 60, 100, 1010, 1720, 60)]
    public void Rectangle_hangs_where_its_anchor_says(
        Anchor anchor,
        float x,
        float y,
        float width,
        float height,
        float left,
        float bottom,
        float wide,
        float high
    )
    {
        using var page = new Page();
        Assert.Equal((left, bottom, wide, high), Page.Box(page.Add("A", null, anchor, x, y, width, height)));
    }

    [Fact]
    public void Wrapped_text_decides_the_height_of_fitted_columns_in_one_pass()
    {
        using var page = new Page();
        var outer = page.Add("Outer", width: 300, height: 10);
        outer.Object.Add<Column>().Pad = new(10);
        // Width comes from outside and only the height fits the content. The text needs its width
        // to wrap, and its height then passes up through both columns.
        outer.Object.Add<FitContent>().Width = false;
        var inner = page.Add("Inner", outer, width: 280, height: 10);
        inner.Object.Add<Column>();
        inner.Object.Add<FitContent>().Width = false;
        var words = page.Add("Words", inner, width: 280, height: 10);
        words.Object.Add<FitContent>().Width = false;
        var text = words.Object.Add<Text>();
        text.Wrap = true;
        text.Text = "Text decides the height of this panel although it wraps and sits in a fitted column.";

        Assert.True(text.Lines >= 3);
        Assert.True(words.Height > 2.5f * text.Size * text.Line);
        // The outer padding of 10 above and below is all that is added.
        Assert.Equal(words.Height + 20, outer.Height, 0.01f);
    }

    [Fact]
    public void Row_closes_up_when_a_child_goes_and_lets_go_when_switched_off()
    {
        using var page = new Page();
        var row = page.Add("Row", width: 500);
        var layout = row.Object.Add<Row>();
        layout.Gap = 10;
        Rect a = page.Add("A", row),
            b = page.Add("B", row),
            c = page.Add("C", row);
        // Two children of 100 and two gaps of 10 lie before it.
        Assert.Equal(220, Page.Box(c).x);
        a.Object.SetActive(false);
        Assert.Equal(110, Page.Box(c).x);
        // The place is given up at once, not at the end of a frame.
        World.Destroy(b.Object);
        Assert.Equal(0, Page.Box(c).x);

        // Once the row is off, c keeps the place it is given, even when a returns.
        layout.Enabled = false;
        c.At = new(300, 0);
        a.Object.SetActive(true);
        Assert.Equal(300, Page.Box(c).x);
    }

    [Fact]
    public void One_that_grows_leaves_room_for_those_that_may_come()
    {
        using var page = new Page();
        var row = page.Add("Row", width: 700);
        // Shares is the least number the width is divided by. With 2 of 7 the first gets 200,
        // though it is alone; with the second the sum is 8, more than 7, and it gets 700 * 2 / 8 =
        // 175.
        row.Object.Add<Row>().Shares = 7;
        var first = page.Add("First", row, width: 0);
        first.Object.Add<LayoutItem>().Grow = 2;
        Assert.Equal(200, first.Width, 0.01f);
        page.Add("Second", row, width: 0).Object.Add<LayoutItem>().Grow = 6;
        Assert.Equal(175, first.Width, 0.01f);
    }

    [Fact]
    public void Grid_breaks_its_lines_at_the_width_it_has()
    {
        using var page = new Page();
        var grid = page.Add("Grid", width: 230, height: 10);
        var layout = grid.Object.Add<Grid>();
        (layout.Cell, layout.Gap) = (new(100, 50), new(10, 20));
        grid.Object.Add<FitContent>().Width = false;
        var cells = Enumerable.Range(0, 5).Select(i => page.Add($"Cell {i}", grid)).ToArray();
        // Two cells and a gap take 210 of 230, a third doesn't fit. Five cells make three lines: 3
        // * 50 + 2 * 20 = 190.
        Assert.Equal(190, grid.Height);
        Assert.Equal((110, 70, 100, 50), Page.Box(cells[3]));

        var wide = page.Add("Wide", width: 270, height: 50);
        var sharing = wide.Object.Add<Grid>();
        (sharing.Cell, sharing.Gap, sharing.Stretch) = (new(100, 50), new(10, 20), true);
        page.Add("First", wide);
        // With Stretch the cells of a line share what the gap leaves: (270 - 10) / 2 = 130.
        Assert.Equal((140, 0, 130, 50), Page.Box(page.Add("Second", wide)));
    }

    [Fact]
    public void Grid_that_runs_down_leaves_no_hole()
    {
        using var page = new Page();
        var list = page.Add("List", width: 210, height: 170);
        var layout = list.Object.Add<Grid>();
        (layout.Cell, layout.Gap, layout.Stretch, layout.Down) = (new(100, 50), new(10, 10), true, true);
        var lines = Enumerable.Range(0, 5).Select(i => page.Add($"Line {i}", list)).ToArray();
        // Five lines in two columns: the first two run down on the left, the next two on the
        // right, and the odd one takes the full width at the bottom.
        Assert.Equal((0, 60, 100, 50), Page.Box(lines[1]));
        Assert.Equal((110, 120, 100, 50), Page.Box(lines[2]));
        Assert.Equal((0, 0, 210, 50), Page.Box(lines[4]));
        lines[0].Object.SetActive(false);
        // Four are left and fill two columns of two, so the last is the lower one on the right.
        Assert.Equal((110, 60, 100, 50), Page.Box(lines[4]));
    }

    [Fact]
    public void Object_moved_by_code_takes_its_rectangle_along()
    {
        using var page = new Page();
        var panel = page.Add("Panel", null, Anchor.Center, 0, 0, 400, 300);
        var card = page.Add("Card", panel, Anchor.TopRight, -10, -10);
        card.Object.Position += new Vector3(5, 7, 0);
        // The move is added to the offset from the anchor: -10 + 5 and -10 + 7.
        Assert.Equal(new Vector2(-5, -3), card.At);

        var before = Page.Box(card);
        card.Object.SetParent(null);
        page.Game.Frames(2);
        // Without its parent it must stay at the same place on the screen.
        Assert.Equal(before, Page.Box(card));

        card.Object.SetParent(panel.Object);
        card.Object.LocalPosition = default;
        card.Fill();
        Assert.Equal(Page.Box(panel), Page.Box(card));
    }

    [Fact]
    public void Copy_moved_at_once_stays_where_it_was_put()
    {
        using var page = new Page();
        var panel = page.Add("Panel", null, Anchor.Center, 0, 0, 400, 300);
        var original = page.Add("Card", panel, Anchor.Center);
        var copy = World.Clone(original.Object, panel.Object).Get<Rect>()!;
        // Moved before the copy has seen a single frame. The panel's centre is at 960, 540, so
        // this is 100 above it, and later frames mustn't put the copy back to the original's
        // place.
        copy.Object.Position = new(960, 640, 0);
        page.Game.Frames(2);
        Assert.Equal(new Vector2(0, 100), copy.At);
    }

    [Fact]
    public void Upright_window_has_places_of_its_own()
    {
        using var page = new Page();
        var rect = page.Add("Column", null, Anchor.Right, -56, 0, 600, 500);
        var upright = rect.Object.Add<Upright>();
        (upright.Anchor, upright.At, upright.Size) = (Anchor.Bottom, new(0, 200), new(700, 500));
        Assert.Equal(1264, Page.Box(rect).x);
        Screen.SetPixels(720, 1280);
        // The upright window is 1080 units wide, so 700 in the middle starts at (1080 - 700) / 2 =
        // 190.
        Assert.Equal((190, 200, 700, 500), Page.Box(rect));
        // Written while upright, this changes only the upright place. Back in the wide window the
        // old offset of -56, 0 holds: (1080 - 500) / 2 = 290.
        rect.At = new(0, 300); // a panel that slides in this window …
        Screen.SetPixels(1280, 720);
        Assert.Equal((1264, 290, 600, 500), Page.Box(rect)); // … doesn't move the other place
    }
}
