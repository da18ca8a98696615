using System.Runtime.InteropServices;

namespace Duskline.Engine;

/// <summary>The one format of everything on the canvas. What the numbers mean depends on the shape.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct CanvasVertex
{
    /// <summary>Pixels from the top left, times the depth in z: the shader cuts off what lies behind the eye.</summary>
    public Vector3 Position;
    public Vector2 Inside;
    public uint Color,
        Second;
    public Vector4 Numbers;
    public uint Shape;
}

/// <summary>Corners drawn in one call.</summary>
public struct CanvasBatch
{
    /// <summary>None: shapes and letters only, which need no picture.</summary>
    public Texture? Texture;

    /// <summary>
    /// Large areas have a small program of their own: a software renderer runs every branch of the big one.
    /// </summary>
    public CanvasProgram Program;
    public int Start,
        Count;
    public bool Clips;
    public int ClipX,
        ClipY,
        ClipWidth,
        ClipHeight;
}

/// <summary>Which shader a batch needs; the lighter ones leave out what it does not show.</summary>
public enum CanvasProgram
{
    All,
    BoxesOnly,
    PicturesOnly,

    /// <summary>Plain rectangles, such as the dark fades over the world: often as large as the window.</summary>
    FadesOnly,
}

/// <summary>
/// The canvas of one frame as corners and batches, in pixels from the top left. Rebuilt every frame into the
/// same arrays; the renderer only copies it to the graphics card.
/// </summary>
public sealed partial class DrawList(GlyphAtlas atlas)
{
    const float LargeArea = 50_000;

    public CanvasVertex[] Vertices = new CanvasVertex[16384];
    public readonly List<CanvasBatch> Batches = [];
    public readonly GlyphAtlas Atlas = atlas;
    readonly Stack<CanvasBatch> clips = new();
    CanvasBatch clip;
    public int Count { get; private set; }

    internal void Clear()
    {
        Count = 0;
        Batches.Clear();
        clips.Clear();
        clip = default;
    }

    /// <param name="area">Two corners of a rectangle that may have been turned by a quarter.</param>
    internal void PushClip((Vector2 From, Vector2 To) area)
    {
        clips.Push(clip);
        Vector2 topLeft = Vector2.Min(area.From, area.To),
            bottomRight = Vector2.Max(area.From, area.To);
        int x = (int)MathF.Round(topLeft.X),
            y = (int)MathF.Round(topLeft.Y),
            right = (int)MathF.Round(bottomRight.X),
            bottom = (int)MathF.Round(bottomRight.Y);
        if (clip.Clips)
        {
            right = Math.Min(right, clip.ClipX + clip.ClipWidth);
            bottom = Math.Min(bottom, clip.ClipY + clip.ClipHeight);
            x = Math.Max(x, clip.ClipX);
            y = Math.Max(y, clip.ClipY);
        }
        clip.Clips = true;
        (clip.ClipX, clip.ClipY) = (x, y);
        (clip.ClipWidth, clip.ClipHeight) = (Math.Max(0, right - x), Math.Max(0, bottom - y));
    }

    internal void PopClip() => clip = clips.Pop();

    /// <summary>Nothing of a rectangle would be seen, nor of its glow.</summary>
    internal bool IsClipped((Vector2 TopLeft, Vector2 BottomRight) area)
    {
        var (topLeft, bottomRight) = area;
        const float glow = 60;
        return clip.Clips
            && (
                bottomRight.Y + glow < clip.ClipY
                || topLeft.Y - glow > clip.ClipY + clip.ClipHeight
                || bottomRight.X + glow < clip.ClipX
                || topLeft.X - glow > clip.ClipX + clip.ClipWidth
            );
    }

    Span<CanvasVertex> Take(Texture? texture, CanvasProgram program)
    {
        var batches = CollectionsMarshal.AsSpan(Batches);
        if (batches.Length == 0 || !Joins(ref batches[^1], texture, program))
        {
            var next = clip;
            (next.Texture, next.Program, next.Start, next.Count) = (texture, program, Count, 0);
            Batches.Add(next);
            batches = CollectionsMarshal.AsSpan(Batches);
        }
        if (Count + 4 > Vertices.Length)
            Array.Resize(ref Vertices, Vertices.Length * 2);
        Count += 4;
        batches[^1].Count += 4;
        return Vertices.AsSpan(Count - 4, 4);
    }

    /// <summary>Letters and shapes never break a batch; another picture, program or clip does.</summary>
    bool Joins(ref CanvasBatch last, Texture? texture, CanvasProgram program)
    {
        if (
            last.Program != program
            || last.Clips != clip.Clips
            || clip.Clips
                && (last.ClipX, last.ClipY, last.ClipWidth, last.ClipHeight)
                    != (clip.ClipX, clip.ClipY, clip.ClipWidth, clip.ClipHeight)
            || texture is not null && last.Texture is not null && texture != last.Texture
        )
            return false;
        last.Texture ??= texture;
        return true;
    }
}
