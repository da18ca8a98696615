namespace Duskline.Engine;

/// <remarks>
/// Four walks settle everything, nested fitters and wrapped texts included: wanted widths up, widths down,
/// wanted heights up (texts know their width by now), heights down.
/// </remarks>
public sealed partial class CanvasSystem
{
    static void LayOut(Rect top)
    {
        if (top.IsInScene)
            (top.width, top.height) = (top.Size.X, top.Size.Y);
        else
            top.FollowObject();
        WantWidth(top);
        if (!top.IsInScene)
            top.AnchorAcross(Screen.Width);
        PlaceAcross(top);
        WantHeight(top);
        if (!top.IsInScene)
            top.AnchorDown(Screen.Height);
        PlaceDown(top);
        if (!top.IsInScene)
            top.Put(null);
        Put(top);
    }

    static void Put(Rect rect)
    {
        foreach (var child in rect.children)
        {
            child.Put(rect);
            Put(child);
        }
    }

    static bool IsFree(Rect child) => child.item is { Ignore: true };

    static void WantWidth(Rect rect)
    {
        float sum = 0,
            most = 0;
        int count = 0;
        foreach (var child in rect.children)
        {
            WantWidth(child);
            if (rect.layout is null || IsFree(child))
                continue;
            float width = child.fit is { Width: true } ? child.wantedWidth : child.Size.X;
            sum += width;
            most = Math.Max(most, width);
            count++;
        }
        if (rect.fit is not { Width: true })
            return;
        rect.wantedWidth = rect.layout switch
        {
            Row row => sum + Math.Max(0, count - 1) * row.Gap + row.Pad.X + row.Pad.Z,
            Column column => most + column.Pad.X + column.Pad.Z,
            Grid grid => Math.Max(grid.Cell.X + grid.Pad.X + grid.Pad.Z, rect.Size.X),
            _ => WantedBy(rect, 0).X,
        };
    }

    static void WantHeight(Rect rect)
    {
        float sum = 0,
            most = 0;
        int count = 0;
        foreach (var child in rect.children)
        {
            WantHeight(child);
            if (rect.layout is null || IsFree(child))
                continue;
            float height = child.fit is { Height: true } ? child.wantedHeight : child.Size.Y;
            sum += height;
            most = Math.Max(most, height);
            count++;
        }
        if (rect.fit is not { Height: true } fit)
            return;
        if (fit.List.Alive())
        {
            rect.wantedHeight = Math.Min(fit.List.wantedHeight, fit.Most);
            return;
        }
        rect.wantedHeight = rect.layout switch
        {
            Row row => most + row.Pad.Y + row.Pad.W,
            Column column => sum + Math.Max(0, count - 1) * column.Gap + column.Pad.Y + column.Pad.W,
            Grid grid => Rows(grid, rect, count) * (grid.Cell.Y + grid.Gap.Y)
                - grid.Gap.Y
                + grid.Pad.Y
                + grid.Pad.W,
            _ => WantedBy(rect, rect.width).Y,
        };
    }

    static Vector2 WantedBy(Rect rect, float width)
    {
        var wanted = Vector2.Zero;
        foreach (var graphic in rect.graphics)
            wanted = Vector2.Max(wanted, graphic.Wanted(width));
        return wanted == default ? rect.Size : wanted;
    }

    static int Columns(Grid grid, Rect rect)
    {
        if (grid.Across > 0)
            return grid.Across;
        const float rounding = 0.01f;
        float room = rect.width - grid.Pad.X - grid.Pad.Z + grid.Gap.X + rounding;
        return Math.Max(1, (int)(room / (grid.Cell.X + grid.Gap.X)));
    }

    static float CellWidth(Grid grid, Rect rect)
    {
        float room = rect.width - grid.Pad.X - grid.Pad.Z + grid.Gap.X;
        return grid.Stretch ? room / Columns(grid, rect) - grid.Gap.X : grid.Cell.X;
    }

    static int Rows(Grid grid, Rect rect, int count)
    {
        int columns = Columns(grid, rect);
        return Math.Max(1, (count + columns - 1) / columns);
    }

    /// <summary>Where one of so many children stands, and how many share its row's width.</summary>
    static (int Column, int Row, int Across) CellOf(Grid grid, int columns, int number, int count)
    {
        if (!grid.Down)
            return (number % columns, number / columns, columns);
        int rows = count / columns;
        return number < rows * columns
            ? (number / rows, number % rows, columns)
            : (number - rows * columns, rows, count % columns);
    }

    static void PlaceAcross(Rect rect)
    {
        if (rect.layout is { } layout)
            ArrangeAcross(rect, layout);
        foreach (var child in rect.children)
        {
            if (rect.layout is null || IsFree(child))
            {
                child.FollowObject();
                child.AnchorAcross(rect.width);
            }
            PlaceAcross(child);
        }
    }

    static void ArrangeAcross(Rect rect, CanvasLayout layout)
    {
        float room = rect.width - layout.Pad.X - layout.Pad.Z,
            gap = layout is Row { Gap: var g } ? g : 0,
            used = -gap,
            grow = 0;
        int count = 0;
        float cell = layout is Grid all ? CellWidth(all, rect) : 0;
        foreach (var child in rect.children)
        {
            if (IsFree(child))
                continue;
            child.width =
                layout is Grid ? cell
                : layout is Column { Stretch: true } ? room
                : child.fit is { Width: true } ? child.wantedWidth
                : child.Size.X;
            used += child.width + gap;
            grow += child.item?.Grow ?? 0;
            count++;
        }
        bool grows = layout is Row && grow > 0 && used < room;
        if (layout is Row { Shares: var shares })
            grow = Math.Max(grow, shares);
        float side = layout.Align.Point().X,
            x = layout.Pad.X + (grows || layout is not Row ? 0 : (room - used) * side);
        int columns = 1,
            i = 0;
        if (layout is Grid cells)
        {
            columns = Columns(cells, rect);
            float row = Math.Min(count, columns) * (cell + cells.Gap.X) - cells.Gap.X;
            x += (room - row) * side;
        }
        foreach (var child in rect.children)
        {
            if (IsFree(child))
                continue;
            if (grows)
                child.width += (room - used) * (child.item?.Grow ?? 0) / grow;
            switch (layout)
            {
                case Row:
                    child.x = x;
                    x += child.width + gap;
                    break;
                case Grid grid:
                    (int column, _, int across) = CellOf(grid, columns, i++, count);
                    if (across != columns)
                        child.width = (room + grid.Gap.X) / across - grid.Gap.X;
                    child.x = x + column * (child.width + grid.Gap.X);
                    break;
                default:
                    child.x = x + (room - child.width) * side;
                    break;
            }
        }
    }

    static void PlaceDown(Rect rect)
    {
        if (rect.layout is { } layout)
            ArrangeDown(rect, layout);
        foreach (var child in rect.children)
        {
            if (rect.layout is null || IsFree(child))
                child.AnchorDown(rect.height);
            PlaceDown(child);
        }
    }

    static void ArrangeDown(Rect rect, CanvasLayout layout)
    {
        float room = rect.height - layout.Pad.Y - layout.Pad.W,
            gap = layout is Column { Gap: var g } ? g : 0,
            used = -gap,
            grow = 0;
        int count = 0;
        foreach (var child in rect.children)
        {
            if (IsFree(child))
                continue;
            count++;
            child.height =
                layout is Grid grid ? grid.Cell.Y
                : layout is Row { Stretch: true } ? room
                : child.fit is { Height: true } ? child.wantedHeight
                : child.Size.Y;
            used += child.height + gap;
            grow += child.item?.Grow ?? 0;
        }
        bool grows = layout is Column && grow > 0 && used < room;
        float side = 1 - layout.Align.Point().Y,
            top = rect.height - layout.Pad.Y - (grows || layout is not Column ? 0 : (room - used) * side),
            below = top - (grows ? room : used);
        int columns = layout is Grid cells ? Columns(cells, rect) : 1,
            i = 0;
        foreach (var child in rect.children)
        {
            if (IsFree(child))
                continue;
            if (grows)
                child.height += (room - used) * (child.item?.Grow ?? 0) / grow;
            switch (layout)
            {
                case Column { FromBelow: true }:
                    child.y = below;
                    below += child.height + gap;
                    break;
                case Column:
                    child.y = top - child.height;
                    top -= child.height + gap;
                    break;
                case Grid grid:
                    child.y = top - grid.Cell.Y - CellOf(grid, columns, i++, count).Row * (grid.Cell.Y + grid.Gap.Y);
                    break;
                default:
                    child.y = top - (room - child.height) * side - child.height;
                    break;
            }
        }
    }
}
