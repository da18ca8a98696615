using System.Reflection;
using Raylib_cs;

namespace Duskline.Desktop;

/// <summary>
/// Brings the engine's canvas onto the window, in a few calls: copy the corners, draw the batches.
/// </summary>
public sealed unsafe class CanvasPainter : IDisposable
{
    /// <summary>The driver's indices have 16 bits, so this many quads go in one buffer.</summary>
    const int Quads = 16384;
    readonly Raylib_cs.Shader[] programs =
    [
        Program(),
        Program("#define SHAPE 2.0"),
        Program("#define SHAPE 0.0"),
        Program("#define SHAPE 2.0\n#define FADE"),
    ];
    readonly int[] screenPlaces;
    readonly uint corners,
        buffer,
        indices;
    readonly Texture2D atlas;
    readonly uint white = Rlgl.GetTextureIdDefault();
    readonly List<Bitmap> pictures = [];

    /// <summary>Of the last frame.</summary>
    public int Calls { get; private set; }

    public CanvasPainter()
    {
        screenPlaces = [.. programs.Select(p => Raylib.GetShaderLocation(p, "uScreen"))];
        corners = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(corners);
        buffer = Rlgl.LoadVertexBuffer(null, Quads * 4 * sizeof(CanvasVertex), true);
        const int single = 0x1406,
            bytes = 0x1401;
        Attribute(0, 3, single, 0);
        Attribute(1, 2, single, 12);
        Attribute(2, 4, bytes, 20);
        Attribute(3, 4, bytes, 24);
        Attribute(4, 4, single, 28);
        Attribute(5, 4, bytes, 44);
        var order = new ushort[Quads * 6];
        ReadOnlySpan<int> quad = [0, 3, 2, 0, 2, 1];
        for (int i = 0; i < order.Length; i++)
            order[i] = (ushort)(i / 6 * 4 + quad[i % 6]);
        fixed (ushort* start = order)
            indices = Rlgl.LoadVertexBufferElement(start, order.Length * 2, false);
        Rlgl.DisableVertexArray();
        atlas = MakeAtlas();
    }

    static void Attribute(uint place, int count, int type, int offset)
    {
        Rlgl.SetVertexAttribute(place, count, type, type != 0x1406, sizeof(CanvasVertex), offset);
        Rlgl.EnableVertexAttribute(place);
    }

    static Texture2D MakeAtlas()
    {
        const int side = GlyphAtlas.Side;
        fixed (byte* empty = new byte[side * side])
        {
            var image = new Raylib_cs.Image
            {
                Data = empty,
                Width = side,
                Height = side,
                Mipmaps = 1,
                Format = PixelFormat.UncompressedGrayscale,
            };
            var texture = Raylib.LoadTextureFromImage(image);
            Raylib.SetTextureFilter(texture, TextureFilter.Bilinear);
            return texture;
        }
    }

    static Raylib_cs.Shader Program(string define = "")
    {
        using var file = Assembly.GetExecutingAssembly().GetManifestResourceStream("Shaders/canvas.glsl")!;
        string text = new StreamReader(file).ReadToEnd();
        var program = Raylib.LoadShaderFromMemory(Half("VERTEX"), Half("FRAGMENT"));
        if (program.Id == Rlgl.GetShaderIdDefault())
            throw new InvalidOperationException("The graphics driver refuses the canvas shader.");
        Raylib.SetShaderValue(
            program,
            Raylib.GetShaderLocation(program, "uAtlas"),
            0,
            ShaderUniformDataType.Int
        );
        Raylib.SetShaderValue(
            program,
            Raylib.GetShaderLocation(program, "uPicture"),
            1,
            ShaderUniformDataType.Int
        );
        return program;

        string Half(string name) => $"#version 330 core\n#define {name}\n{define}\n{text}";
    }

    /// <summary>Draws over what the window shows already. The driver is left as raylib expects it.</summary>
    public void Draw(DrawList list)
    {
        Rlgl.DrawRenderBatchActive();
        GiveBack(all: false);
        CopyAtlas(list.Atlas);
        Enter();
        Calls = 0;
        int program = -1;
        for (int from = 0; from < list.Count; from += Quads * 4)
        {
            int count = Math.Min(Quads * 4, list.Count - from);
            fixed (CanvasVertex* start = &list.Vertices[from])
                Rlgl.UpdateVertexBuffer(buffer, start, count * sizeof(CanvasVertex), 0);
            foreach (var batch in list.Batches)
            {
                int first = Math.Max(batch.Start, from),
                    end = Math.Min(batch.Start + batch.Count, from + count);
                if (end <= first || batch.Texture is RenderTarget { DriverId: 0 }) // no camera has drawn it yet, or it is gone
                    continue;
                if (program != (int)batch.Program)
                    Rlgl.EnableShader(programs[program = (int)batch.Program].Id);
                Clip(batch);
                Rlgl.EnableTexture(batch.Texture is null ? white : Picture(batch.Texture));
                Rlgl.DrawVertexArrayElements((first - from) / 4 * 6, (end - first) / 4 * 6, null);
                Calls++;
            }
        }
        Leave();
    }

    void Enter()
    {
        Rlgl.DisableBackfaceCulling();
        Rlgl.DisableDepthTest();
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        var size = new Vector2(Screen.PixelWidth, Screen.PixelHeight);
        for (int i = 0; i < programs.Length; i++)
            Raylib.SetShaderValue(programs[i], screenPlaces[i], size, ShaderUniformDataType.Vec2);
        Rlgl.EnableVertexArray(corners);
        Rlgl.ActiveTextureSlot(0);
        Rlgl.EnableTexture(atlas.Id);
        Rlgl.ActiveTextureSlot(1);
    }

    static void Leave()
    {
        Rlgl.DisableScissorTest();
        Rlgl.DisableTexture();
        Rlgl.ActiveTextureSlot(0);
        Rlgl.DisableTexture();
        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Rlgl.EnableBackfaceCulling();
    }

    /// <summary>The driver counts from the bottom.</summary>
    static void Clip(in CanvasBatch batch)
    {
        if (!batch.Clips)
        {
            Rlgl.DisableScissorTest();
            return;
        }
        Rlgl.EnableScissorTest();
        int bottom = Screen.PixelHeight - batch.ClipY - batch.ClipHeight;
        Rlgl.Scissor(batch.ClipX, bottom, batch.ClipWidth, batch.ClipHeight);
    }

    void CopyAtlas(GlyphAtlas from)
    {
        int rows = from.ChangedTo - from.ChangedFrom;
        if (rows <= 0)
            return;
        fixed (byte* start = &from.Pixels[from.ChangedFrom * GlyphAtlas.Side])
            Raylib.UpdateTextureRec(atlas, new(0, from.ChangedFrom, GlyphAtlas.Side, rows), start);
        from.Copied();
    }

    uint Picture(Texture texture)
    {
        if (texture.DriverId == 0 && texture is Bitmap bitmap)
            fixed (byte* start = bitmap.Pixels)
            {
                texture.DriverId = Rlgl.LoadTexture(
                    start,
                    bitmap.Width,
                    bitmap.Height,
                    PixelFormat.UncompressedR8G8B8A8,
                    1
                );
                pictures.Add(bitmap);
            }
        return texture.DriverId;
    }

    void GiveBack(bool all)
    {
        for (int i = pictures.Count - 1; i >= 0; i--)
            if (all || pictures[i].Released)
            {
                Rlgl.UnloadTexture(pictures[i].DriverId);
                pictures[i].DriverId = 0;
                pictures.RemoveAt(i);
            }
    }

    public void Dispose()
    {
        GiveBack(all: true);
        Raylib.UnloadTexture(atlas);
        foreach (var program in programs)
            Raylib.UnloadShader(program);
        Rlgl.UnloadVertexArray(corners);
        Rlgl.UnloadVertexBuffer(buffer);
        Rlgl.UnloadVertexBuffer(indices);
    }
}
