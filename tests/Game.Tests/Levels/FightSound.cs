using System.Buffers.Binary;
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Duskline.Game.Tests.Levels;

/// <summary>
/// Plays a street and writes what is heard, to listen to and to measure. It runs only when asked for:
/// <c>FIGHT=/tmp/fight.wav dotnet tests/Game.Tests/bin/Release/net10.0/Duskline.Game.Tests.dll -explicit only
/// -class "*FightSound"</c>. It needs oggdec, as the sounds' own scripts do.
/// </summary>
public sealed class FightSound : IDisposable
{
    /// <summary>Mixes as many samples as each frame lasts, and keeps them.</summary>
    sealed class Recorder(VoiceMixer mixer) : ISoundDevice
    {
        readonly List<float> heard = [];

        public ReadOnlySpan<float> Heard => CollectionsMarshal.AsSpan(heard);

        public void Frame(double seconds)
        {
            int first = heard.Count;
            CollectionsMarshal.SetCount(heard, first + (int)Math.Round(seconds * VoiceMixer.Rate) * 2);
            mixer.Render(CollectionsMarshal.AsSpan(heard)[first..]);
        }

        public void Dispose() { }
    }

    int decoded;

    public FightSound() => Clip.Decoder = Decode;

    public void Dispose() => Clip.Decoder = null;

    [Fact(Explicit = true)]
    public void Street_can_be_heard()
    {
        using var tour = new Tour();
        var sounds = tour.Game.World.System<SoundSystem>();
        var recorder = new Recorder(sounds.Voices);
        sounds.Device = recorder;
        // The game waits for no sound, and a test plays faster than they are read.
        int all = Assets.All<Clip>("sounds").Count();
        Assert.True(SpinWait.SpinUntil(() => decoded >= all, 60_000));
        tour.PlaySegment();
        Write(System.Environment.GetEnvironmentVariable("FIGHT") ?? "fight.wav", recorder.Heard);
        float loudest = 0;
        foreach (float sample in recorder.Heard)
            loudest = MathF.Max(loudest, MathF.Abs(sample));
        Assert.InRange(loudest, 0.5f, 0.951f);
    }

    short[] Decode(string path)
    {
        var asked = new ProcessStartInfo("oggdec", ["-Q", "-R", "-o", "-", path])
        {
            RedirectStandardOutput = true,
        };
        using var decoder = Process.Start(asked)!;
        using var bytes = new MemoryStream();
        decoder.StandardOutput.BaseStream.CopyTo(bytes);
        decoded++; // one after the other
        return MemoryMarshal.Cast<byte, short>(bytes.ToArray()).ToArray();
    }

    /// <summary>A wave file: 44 bytes that say what follows, then the samples.</summary>
    static void Write(string path, ReadOnlySpan<float> samples)
    {
        var file = new byte[44 + samples.Length * 2];
        "RIFF----WAVEfmt "u8.CopyTo(file);
        "data"u8.CopyTo(file.AsSpan(36));
        void Number(int at, int value) => BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(at), value);
        Number(4, file.Length - 8);
        Number(16, 16);
        Number(20, 2 << 16 | 1); // plain numbers, two channels
        Number(24, VoiceMixer.Rate);
        Number(28, VoiceMixer.Rate * 4);
        Number(32, 16 << 16 | 4);
        Number(40, file.Length - 44);
        for (int i = 0; i < samples.Length; i++)
        {
            short sample = (short)(samples[i] * short.MaxValue);
            BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(44 + i * 2), sample);
        }
        File.WriteAllBytes(path, file);
    }
}
