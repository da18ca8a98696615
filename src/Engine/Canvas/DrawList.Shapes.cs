namespace Duskline.Engine;

/// <summary>How the canvas shader fills a face.</summary>
enum Shape : uint
{
    Picture,
    Field,
    Box,
    Ring,
}

/// <summary>Which corners of a box are cut.</summary>
[Flags]
public enum Corners : uint
{
    None = 0,
    TopLeft = 1,
    TopRight = 2,
    BottomRight = 4,
    BottomLeft = 8,
    Top = TopLeft | TopRight,
    Bottom = BottomLeft | BottomRight,

    /// <summary>The mark of this interface: top left and bottom right.</summary>
    Tag = TopLeft | BottomRight,
    All = 15,
}

public sealed partial class DrawList
{
    const uint RoundCorners = 16;

    /// <summary>A rectangle in an object's own units with what the shader needs at its corners.</summary>
    internal struct Quad
    {
        public float X0,
            Y0,
            X1,
            Y1;
        public Vector4 Inside; // left, top, right, bottom
        public uint TopLeft,
            TopRight,
            BottomRight,
            BottomLeft,
            Second;
        public Vector4 Numbers;
        public uint Shape;
    }

    /// <summary>How much of the next shapes is drawn, and from where.</summary>
    internal (FillMode mode, float amount) Portion;

    internal void Add(Texture? texture, in Plane plane, in Quad quad)
    {
        // The red edge of a hit has no colour most of the time, but the size of the window.
        const uint opaque = 0xFF000000;
        if (((quad.TopLeft | quad.TopRight | quad.BottomRight | quad.BottomLeft | quad.Second) & opaque) == 0)
            return;
        Vector3 a = plane.At(quad.X0, quad.Y1),
            c = plane.At(quad.X1, quad.Y0);
        if (Portion.amount < 1)
        {
            AddPart(texture, plane, quad);
            return;
        }
        var corners = Take(texture, ProgramFor(quad, plane.Scale));
        bool straight = plane.IsStraight;
        Put(ref corners[0], quad, a, quad.Inside.X, quad.Inside.Y, quad.TopLeft);
        Put(
            ref corners[1],
            quad,
            straight ? new(c.X, a.Y, 1) : plane.At(quad.X1, quad.Y1),
            quad.Inside.Z,
            quad.Inside.Y,
            quad.TopRight
        );
        Put(ref corners[2], quad, c, quad.Inside.Z, quad.Inside.W, quad.BottomRight);
        Put(
            ref corners[3],
            quad,
            straight ? new(a.X, c.Y, 1) : plane.At(quad.X0, quad.Y0),
            quad.Inside.X,
            quad.Inside.W,
            quad.BottomLeft
        );
    }

    static void Put(ref CanvasVertex vertex, in Quad quad, Vector3 position, float x, float y, uint color)
    {
        vertex.Position = position;
        vertex.Inside = new(x, y);
        vertex.Color = color;
        vertex.Second = quad.Second;
        vertex.Numbers = quad.Numbers;
        vertex.Shape = quad.Shape;
    }

    static CanvasProgram ProgramFor(in Quad quad, float scale)
    {
        float area = (quad.X1 - quad.X0) * (quad.Y1 - quad.Y0) * scale * scale;
        const uint corners = 15 << 8;
        bool plain = quad.Shape >> 16 == 0 && quad.Numbers.W == 0
            && (quad.Numbers.Z == 0 || (quad.Shape & corners) == 0);
        return area < LargeArea ? CanvasProgram.All
            : (Shape)(quad.Shape & 255) == Shape.Box ? plain ? CanvasProgram.FadesOnly : CanvasProgram.BoxesOnly
            : (Shape)(quad.Shape & 255) == Shape.Picture ? CanvasProgram.PicturesOnly
            : CanvasProgram.All;
    }

    void AddPart(Texture? texture, in Plane plane, in Quad quad)
    {
        if (Portion.mode == FillMode.Radial)
        {
            Fan(texture, plane, quad, Portion.amount);
            return;
        }
        float right = Portion.mode == FillMode.Horizontal ? Portion.amount : 1,
            top = Portion.mode == FillMode.Vertical ? 1 - Portion.amount : 0;
        if (right <= 0 || top >= 1)
            return;
        var corners = Take(texture, ProgramFor(quad, plane.Scale));
        Put(ref corners[0], plane, quad, 0, top);
        Put(ref corners[1], plane, quad, right, top);
        Put(ref corners[2], plane, quad, right, 1);
        Put(ref corners[3], plane, quad, 0, 1);
    }

    /// <summary>A corner at a place within the quad, 0..1 from the top left.</summary>
    static void Put(ref CanvasVertex vertex, in Plane plane, in Quad q, float x, float y) =>
        Put(
            ref vertex,
            q,
            plane.At(q.X0 + (q.X1 - q.X0) * x, q.Y1 + (q.Y0 - q.Y1) * y),
            q.Inside.X + (q.Inside.Z - q.Inside.X) * x,
            q.Inside.Y + (q.Inside.W - q.Inside.Y) * y,
            y < 0.5f ? (x < 0.5f ? q.TopLeft : q.TopRight) : (x < 0.5f ? q.BottomLeft : q.BottomRight)
        );

    /// <summary>Clockwise from the top, as quads round the middle.</summary>
    void Fan(Texture? texture, in Plane plane, in Quad quad, float amount)
    {
        if (amount <= 0)
            return;
        Span<Vector2> edge = stackalloc Vector2[6];
        int count = 0;
        edge[count++] = Edge(0);
        for (int corner = 1; corner < 8; corner += 2)
            if (corner / 8f < amount)
                edge[count++] = Edge(corner / 8f);
        edge[count++] = Edge(amount);
        for (int i = 0; i + 1 < count; i += 2)
        {
            var corners = Take(texture, CanvasProgram.All);
            Vector2 second = edge[i + 1],
                third = edge[Math.Min(i + 2, count - 1)];
            Put(ref corners[0], plane, quad, 0.5f, 0.5f);
            Put(ref corners[1], plane, quad, edge[i].X, edge[i].Y);
            Put(ref corners[2], plane, quad, second.X, second.Y);
            Put(ref corners[3], plane, quad, third.X, third.Y);
        }

        static Vector2 Edge(float turn)
        {
            var (sin, cos) = MathF.SinCos(turn * MathF.Tau);
            return new Vector2(0.5f)
                + new Vector2(sin, -cos) * (0.5f / MathF.Max(MathF.Abs(sin), MathF.Abs(cos)));
        }
    }

    /// <summary>A box with cut or round corners, computed for every pixel, so sharp at every size.</summary>
    internal void Box(
        in Plane plane,
        Vector4 box,
        uint top,
        uint bottom,
        float cut,
        Corners corners,
        bool round,
        float border = 0,
        uint line = 0,
        float soft = 0,
        bool sideways = false
    )
    {
        float scale = plane.Scale,
            edge = 1.5f + soft * scale,
            halfX = (box.Z - box.X) * scale / 2,
            halfY = (box.W - box.Y) * scale / 2;
        if (scale <= 0 || halfX <= 0 || halfY <= 0)
            return;
        cut = Math.Min(cut * scale, Math.Min(halfX, halfY));
        var quad = new Quad
        {
            X0 = box.X - edge / scale,
            Y0 = box.Y - edge / scale,
            X1 = box.Z + edge / scale,
            Y1 = box.W + edge / scale,
            Inside = new(-halfX - edge, -halfY - edge, halfX + edge, halfY + edge),
            TopLeft = top,
            TopRight = sideways ? bottom : top,
            BottomRight = bottom,
            BottomLeft = sideways ? top : bottom,
            Second = border > 0 ? line : 0,
            Numbers = new(halfX, halfY, cut, border * scale),
            Shape =
                (uint)Shape.Box
                | ((uint)corners | (round ? RoundCorners : 0)) << 8
                | (uint)Math.Clamp(soft * scale * 2, 0, 255) << 16,
        };
        Add(null, plane, quad);
    }

    /// <summary>A ring that is filled clockwise from the top.</summary>
    internal void Ring(
        in Plane plane,
        float x,
        float y,
        float radius,
        float thickness,
        float amount,
        uint color,
        uint rest
    )
    {
        float scale = plane.Scale,
            edge = radius + 1.5f / scale,
            inside = radius * scale + 1.5f;
        var quad = new Quad
        {
            X0 = x - edge,
            Y0 = y - edge,
            X1 = x + edge,
            Y1 = y + edge,
            Inside = new(-inside, -inside, inside, inside),
            TopLeft = color,
            TopRight = color,
            BottomRight = color,
            BottomLeft = color,
            Second = rest,
            Numbers = new(radius * scale, thickness * scale, 0, amount),
            Shape = (uint)Shape.Ring,
        };
        Add(null, plane, quad);
    }

    /// <summary>How a letter or a drawing is inked.</summary>
    internal struct Ink
    {
        public uint Top,
            Bottom,
            Outline;
        public float OutlineWidth,
            Soft,
            Weight,
            Bevel;
    }

    /// <summary>A drawing from the atlas, its upper left corner at (x, y).</summary>
    internal void Field(
        in Plane plane,
        float x,
        float y,
        float unitsPerTexel,
        in GlyphAtlas.Cell cell,
        in Ink ink
    )
    {
        float left = x + cell.OffsetX * unitsPerTexel,
            top = y - cell.OffsetY * unitsPerTexel;
        var quad = new Quad
        {
            X0 = left,
            Y0 = top - cell.Height * unitsPerTexel,
            X1 = left + cell.Width * unitsPerTexel,
            Y1 = top,
            Inside = CellPart(cell),
            TopLeft = ink.Top,
            TopRight = ink.Top,
            BottomRight = ink.Bottom,
            BottomLeft = ink.Bottom,
            Second = ink.Outline,
            Numbers = FieldNumbers(cell.Reach * unitsPerTexel * plane.Scale, plane.Scale, ink),
            Shape = (uint)Shape.Field | (uint)Math.Clamp(ink.Bevel * plane.Scale * 4, 0, 255) << 8,
        };
        Add(null, plane, quad);
    }

    /// <summary>Left, top, right and lower edge in the atlas, 0..1.</summary>
    static Vector4 CellPart(in GlyphAtlas.Cell cell) =>
        new Vector4(cell.X, cell.Y, cell.X + cell.Width, cell.Y + cell.Height) * (1f / GlyphAtlas.Side);

    /// <summary>
    /// Beyond their reach the distances say nothing, and a wider softness would show the cell's edge.
    /// </summary>
    static Vector4 FieldNumbers(float reach, float scale, in Ink ink)
    {
        float weight = Math.Min(ink.Weight * scale, reach - 1),
            soft = Math.Min(ink.Soft * scale, reach - weight - 0.5f);
        return new(2 * reach, Math.Min(ink.OutlineWidth * scale, reach - 0.5f), Math.Max(0, soft), weight);
    }

    internal void Picture(Texture texture, in Plane plane, Vector4 box, Vector4 part, uint color)
    {
        var quad = new Quad
        {
            X0 = box.X,
            Y0 = box.Y,
            X1 = box.Z,
            Y1 = box.W,
            Inside = part,
            TopLeft = color,
            TopRight = color,
            BottomRight = color,
            BottomLeft = color,
            Shape = (uint)Shape.Picture,
        };
        Add(texture, plane, quad);
    }

    /// <summary>
    /// Keeps the corners' size while the middle stretches. Borders wider than the rectangle shrink to fit,
    /// which closes the middle.
    /// </summary>
    internal void Sliced(
        Texture texture,
        in Plane plane,
        Vector4 box,
        Vector4 border,
        float borderScale,
        uint color
    )
    {
        float width = box.Z - box.X,
            height = box.W - box.Y;
        if (width <= 0 || height <= 0)
            return;
        float k = borderScale;
        k = Math.Min(k, width / Math.Max(border.X + border.Z, 1e-3f));
        k = Math.Min(k, height / Math.Max(border.Y + border.W, 1e-3f));
        Span<float> xs = [box.X, box.X + border.X * k, box.Z - border.Z * k, box.Z];
        Span<float> ys = [box.W, box.W - border.Y * k, box.Y + border.W * k, box.Y];
        Span<float> us = [0, border.X / texture.Width, 1 - border.Z / texture.Width, 1];
        Span<float> vs = [0, border.Y / texture.Height, 1 - border.W / texture.Height, 1];
        for (int j = 0; j < 3; j++)
        for (int i = 0; i < 3; i++)
            Picture(
                texture,
                plane,
                new(xs[i], ys[j + 1], xs[i + 1], ys[j]),
                new(us[i], vs[j], us[i + 1], vs[j + 1]),
                color
            );
    }
}
