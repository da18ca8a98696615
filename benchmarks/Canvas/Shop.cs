/*
 * Measures what a canvas costs when only a few of its texts change. Prepare builds a grid of 80
 * cards, remembers the price of every fourth one and draws once. Run swaps those prices between
 * two ready sets, then settles and draws the canvas directly, without a whole frame.
 */
using System.Numerics;
using Duskline.Engine;

namespace Duskline.Benchmarks;

/// <summary>A full shop: 80 cards of a box, an icon and three texts each.</summary>
public sealed class Shop : Figure
{
    /// <summary>
    /// Made once, so that Run formats no strings. The same index differs by one between the rows,
    /// for example 1254 and 1253 at index 2, so each swap is a real change.
    /// </summary>
    static readonly string[][] numbers =
    [
        [.. Enumerable.Range(0, 20).Select(i => $"{1240 + i * 7}")],
        [.. Enumerable.Range(0, 20).Select(i => $"{1239 + i * 7}")],
    ];
    static readonly Sprite icon = Sprite.Draw(new(24, 24), ("", "F R3 8 18 4.4; F R4.4 13.4 15.2 8"));

    readonly List<Text> prices = [];
    CanvasSystem canvas = null!;
    int turn;

    public override string Name => "A canvas of 400 elements, 20 texts change";
    public override double GoalMicroseconds => 200;
    public override double GoalBytes => 0;

    public override void Prepare()
    {
        canvas = World.Current.System<CanvasSystem>();
        // A second Prepare would otherwise keep the old texts and push the list past the 20
        // numbers of a row.
        prices.Clear();
        var page = Add("Shop", null, Anchor.Fill, default, default);
        var grid = page.Object.Add<Grid>();
        (grid.Cell, grid.Gap) = (new(170, 120), new(8, 8));
        for (int i = 0; i < 80; i++)
        {
            var card = Add($"Card {i}", page, Anchor.TopLeft, default, default);
            var box = card.Object.Add<Box>();
            (box.Cut, box.Border) = (14, 1.5f);
            card.Object.Add<Button>();
            Add("Icon", card, Anchor.TopLeft, new(8, -8), new(40, 40)).Object.Add<Image>().Sprite = icon;
            Write(card, Anchor.TopLeft, new(54, -8), $"Item {i}", 20);
            Write(card, Anchor.TopLeft, new(54, -34), "Magazine +2", 14);
            var price = Write(card, Anchor.BottomRight, new(-8, 8), "1240", 22);
            price.Tab = true;
            // Cards 0, 4 and so on up to 76 give 20 prices, just as many as a row of numbers
            // holds. Choosing more would make Run read past its end.
            if (i % 4 == 0)
                prices.Add(price);
        }
        // The first layout and drawing happen here, so that Run does not pay for them.
        Frame();
        canvas.Draw();
    }

    public override void Run()
    {
        // Flips between 0 and 1. After Prepare the first call takes row 1, and the first price
        // goes from 1240 to 1239.
        turn ^= 1;
        for (int i = 0; i < prices.Count; i++)
            prices[i].Text = numbers[turn][i];
        canvas.Settle();
        canvas.Draw();
    }

    static Text Write(Rect card, Anchor anchor, Vector2 at, string words, float size)
    {
        var text = Add("Text", card, anchor, at, new(110, 26)).Object.Add<Text>();
        (text.Text, text.Size) = (words, size);
        return text;
    }

    static Rect Add(string name, Rect? parent, Anchor anchor, Vector2 at, Vector2 size)
    {
        var rect = World.New(name, parent.OrNull()?.Object).Add<Rect>();
        (rect.Anchor, rect.At, rect.Size) = (anchor, at, size);
        return rect;
    }
}
