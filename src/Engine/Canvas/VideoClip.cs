using SkiaSharp;

namespace Duskline.Engine;

/// <summary>
/// A moving picture without sound, from an animated .gif or .webp. Its frames are unpacked while it plays: all
/// at once would take hundreds of megabytes.
/// </summary>
public sealed class VideoClip : Asset
{
    readonly byte[] file;
    readonly SKCodecFrameInfo[] frames;
    readonly SKImageInfo size;

    VideoClip(byte[] file, SKCodec codec)
    {
        this.file = file;
        frames = codec.FrameInfo;
        size = new(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
    }

    public int Width => size.Width;
    public int Height => size.Height;
    public int Frames => Math.Max(1, frames.Length);

    /// <summary>From the bytes of a file. Throws if they are no picture.</summary>
    public static VideoClip Read(byte[] file)
    {
        using var codec = SKCodec.Create(new MemoryStream(file))
            ?? throw new InvalidDataException("No picture");
        return new(file, codec);
    }

    /// <summary>How long this frame stays. Files that don't say so mean a tenth of a second.</summary>
    internal float Seconds(int frame) =>
        frame < frames.Length && frames[frame].Duration > 0 ? frames[frame].Duration / 1000f : 0.1f;

    internal Reader Open() => new(this);

    /// <summary>Unpacks one frame after the other: most of them only hold what has changed.</summary>
    internal sealed class Reader(VideoClip clip) : IDisposable
    {
        readonly SKCodec codec = SKCodec.Create(new MemoryStream(clip.file))!;
        readonly SKBitmap canvas = new(clip.size);
        int last = -1;

        public Bitmap Read(int frame)
        {
            if (clip.frames.Length == 0)
                codec.GetPixels(clip.size, canvas.GetPixels());
            else
                for (int next = frame > last ? last + 1 : 0; next <= frame; next++)
                    codec.GetPixels(clip.size, canvas.GetPixels(), new SKCodecOptions(next, next - 1));
            last = frame;
            return new(clip.Width, clip.Height, canvas.Bytes);
        }

        public void Dispose()
        {
            canvas.Dispose();
            codec.Dispose();
        }
    }
}
