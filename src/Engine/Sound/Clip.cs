using System.Buffers.Binary;

namespace Duskline.Engine;

/// <summary>
/// A recorded sound or tune (.ogg). Its length is known at once, its samples shortly after.
/// </summary>
public sealed class Clip : Asset
{
    static readonly Lock gate = new();
    static Task lastDecoding = Task.CompletedTask;

    /// <summary>Loaded before anything could decode them: files are read while the sound card is still opening.</summary>
    static readonly List<Clip> waiting = [];

    readonly string path = "";
    volatile short[]? samples;

    /// <summary>
    /// Turns an .ogg file into samples; any thread. The desktop sets it. Without one all clips are silent.
    /// </summary>
    public static Func<string, short[]>? Decoder
    {
        get;
        set
        {
            lock (gate)
            {
                field = value;
                if (value is null)
                    return;
                foreach (var clip in waiting)
                    clip.DecodeLater();
                waiting.Clear();
            }
        }
    }

    internal Clip(int channels, int rate, int frames, short[]? samples = null)
    {
        (Channels, Rate, Frames, this.samples) = (channels, rate, frames, samples);
    }

    Clip(string path, int channels, int rate, int frames)
        : this(channels, rate, frames) => this.path = path;

    public int Channels { get; }

    /// <summary>Samples a second.</summary>
    public int Rate { get; }

    /// <summary>Samples on each channel.</summary>
    public int Frames { get; }

    /// <summary>Seconds.</summary>
    public float Length => (float)Frames / Rate;

    /// <summary>So often it is heard at the same time; one more ends the quietest.</summary>
    internal int MostAtOnce { get; set; } = 8;

    /// <summary>
    /// Left, right, left, right. None while they are being decoded, or if nothing can decode them.
    /// </summary>
    internal short[]? Samples => samples;
    internal bool IsDecoding { get; private set; }

    /// <summary>Reads the file's head; the samples follow from another thread.</summary>
    public static Clip Load(string path)
    {
        byte[] file = File.ReadAllBytes(path);
        int head = file.AsSpan().IndexOf("\u0001vorbis"u8);
        int lastPage = file.AsSpan().LastIndexOf("OggS"u8);
        if (head < 0 || lastPage < 0)
            throw new InvalidDataException($"{path} is no Ogg Vorbis file");
        int channels = file[head + 11];
        int rate = BinaryPrimitives.ReadInt32LittleEndian(file.AsSpan(head + 12));
        int frames = (int)BinaryPrimitives.ReadInt64LittleEndian(file.AsSpan(lastPage + 6));
        var clip = new Clip(path, channels, rate, frames);
        clip.DecodeLater();
        return clip;
    }

    /// <summary>
    /// One after the other: a level's sounds must not take all cores from its first frames.
    /// </summary>
    void DecodeLater()
    {
        lock (gate)
        {
            if (Decoder is not { } decode)
            {
                waiting.Add(this);
                return;
            }
            IsDecoding = true;
            lastDecoding = lastDecoding.ContinueWith(_ => Decode(decode), TaskScheduler.Default);
        }
    }

    void Decode(Func<string, short[]> decode)
    {
        try
        {
            samples = decode(path);
        }
        catch (Exception error)
        {
            Log.Exception(error, this);
        }
        IsDecoding = false;
    }
}
