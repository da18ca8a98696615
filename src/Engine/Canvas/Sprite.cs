namespace Duskline.Engine;

/// <summary>
/// A flat picture: a drawing that stays sharp at every size, or pixels from a file. Item pictures have
/// several layers, so that one drawing serves card, fight and locked state.
/// </summary>
public class Sprite : Asset
{
    /// <summary>Back to front. None for pictures made of pixels.</summary>
    public SpriteLayer[] Layers = [];

    Texture? texture;

    /// <summary>Read when it is first shown.</summary>
    internal string? File;

    /// <summary>
    /// Pixels in place of a drawing; the window copies them to the graphics card on first use.
    /// </summary>
    public Texture? Texture
    {
        get
        {
            if (texture is null && File is { } path)
            {
                File = null;
                texture = Bitmap.Read(System.IO.File.ReadAllBytes(path));
                if (texture is null)
                    Log.Error($"{path} is no picture");
            }
            return texture;
        }
        set => texture = value;
    }

    /// <summary>
    /// Left, top, right, bottom of the part that keeps its size when the picture is stretched, in pixels.
    /// </summary>
    public Vector4 Border;

    /// <summary>In grid units or pixels.</summary>
    public Vector2 Size =>
        Layers.Length > 0 ? new(Layers[0].Drawing.Width, Layers[0].Drawing.Height)
        : Texture is null ? default
        : new(Texture.Width, Texture.Height);

    /// <summary>
    /// From its text: one drawing, or layers in the order they are painted, by the name of their part and, if the thing
    /// has one there, its own colour: "body 4d5a38".
    /// </summary>
    public static Sprite Draw(Vector2 grid, params (string name, string drawing)[] layers)
    {
        var sprite = new Sprite { Layers = new SpriteLayer[layers.Length] };
        for (int i = 0; i < layers.Length; i++)
        {
            var words = layers[i].name.Split(' ');
            sprite.Layers[i] = new(
                Enum.TryParse<ItemPart>(words[0], true, out var part) ? part : ItemPart.Plain,
                Drawing.Parse(layers[i].drawing, grid.X, grid.Y),
                words.Length > 1 ? Color.FromHex(words[1]) : null
            );
        }
        return sprite;
    }
}

/// <summary>The parts of an item picture; each has a colour of its own.</summary>
public enum ItemPart
{
    Plain,

    /// <summary>What it looks like as a whole, a little larger than the rest: its ink edge.</summary>
    Edge,
    Dark,
    Body,
    Light,
    Tape,
    Holes,

    /// <summary>What lies away from the light, over all colours.</summary>
    Shade,

    /// <summary>What the light falls on.</summary>
    Shine,
}

/// <summary>One colour of a drawn sprite.</summary>
/// <param name="Part">Colours it where the thing's own colour isn't asked for.</param>
/// <param name="Drawing">Where it is.</param>
/// <param name="Own">The thing's own colour there, as its model has it.</param>
public sealed record SpriteLayer(ItemPart Part, Drawing Drawing, Color? Own = null)
{
    /// <summary>Cells by size, valid for one age of the atlas.</summary>
    internal readonly Dictionary<int, int> cells = [];
    internal int age;
}

/// <summary>Pixels in memory, four bytes each: red, green, blue, alpha, rows from the top.</summary>
public sealed class Bitmap : Texture
{
    public readonly byte[] Pixels;

    public Bitmap(int width, int height, byte[] pixels)
    {
        (Width, Height, Pixels) = (width, height, pixels);
        if (pixels.Length != width * height * 4)
            throw new ArgumentException($"{width} x {height} pixels need {width * height * 4} bytes");
    }

    public bool Released { get; private set; }

    /// <summary>
    /// Gives the graphics card's copy back before the next frame. For pictures that come and go.
    /// </summary>
    public void Release() => Released = true;

    /// <summary>
    /// From the bytes of a .png, .jpg or .webp file; none if they are no picture, or one that is wider or
    /// higher than allowed. Any thread.
    /// </summary>
    [LiveOrNull]
    public static Bitmap? Read(ReadOnlySpan<byte> file, int most = 8192)
    {
        using var data = SkiaSharp.SKData.CreateCopy(file);
        using var codec = SkiaSharp.SKCodec.Create(data);
        if (codec is null || codec.Info.Width > most || codec.Info.Height > most)
            return null;
        var info = new SkiaSharp.SKImageInfo(
            codec.Info.Width,
            codec.Info.Height,
            SkiaSharp.SKColorType.Rgba8888,
            SkiaSharp.SKAlphaType.Unpremul
        );
        using var picture = SkiaSharp.SKBitmap.Decode(codec, info);
        return picture is null ? null : new Bitmap(info.Width, info.Height, picture.Bytes);
    }
}
