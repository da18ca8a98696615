using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Duskline.Desktop;

/// <summary>Hands the game's mixed sound to the sound card, through one stream.</summary>
public sealed unsafe class SoundCard : ISoundDevice
{
    /// <summary>Native code calls the reader below, which therefore cannot belong to an object.</summary>
    static VoiceMixer? heard;
    readonly AudioStream stream;

    /// <summary>
    /// Without a sound card the game stays as it is, only silent.
    /// </summary>
    public static void Open(SoundSystem sounds)
    {
        SilenceDriver();
        Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady())
            return;
        Clip.Decoder = Decode;
        sounds.Device = new SoundCard(sounds.Voices);
    }

    /// <summary>
    /// On Linux machines without a card the driver would fill the terminal with its search for one.
    /// </summary>
    static void SilenceDriver()
    {
        if (
            OperatingSystem.IsLinux()
            && NativeLibrary.TryLoad("libasound.so.2", out nint driver)
            && NativeLibrary.TryGetExport(driver, "snd_lib_error_set_handler", out nint setHandler)
        )
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<void>, int>)setHandler)(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore() { }

    SoundCard(VoiceMixer mixer)
    {
        // The first blocks would come late while the compiler works on them.
        var warmUp = new float[960];
        for (int i = 0; i < 200; i++)
            mixer.Render(warmUp);
        heard = mixer;
        Raylib.SetAudioStreamBufferSizeDefault(480);
        stream = Raylib.LoadAudioStream(VoiceMixer.Rate, 32, 2);
        Raylib.SetAudioStreamCallback(stream, &Fill);
        Raylib.PlayAudioStream(stream);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Fill(void* samples, uint frames)
    {
        try
        {
            heard?.Render(new Span<float>(samples, (int)frames * 2));
        }
        catch (Exception error)
        {
            // In native code it would end the process.
            heard = null;
            Log.Exception(error);
        }
    }

    static short[] Decode(string path)
    {
        var wave = Raylib.LoadWave(path);
        try
        {
            if (wave.Data is null || wave.SampleSize != 16)
                throw new InvalidDataException($"{path} cannot be decoded");
            // What the binding calls samples are frames: one value for each channel.
            return new ReadOnlySpan<short>(wave.Data, (int)(wave.SampleCount * wave.Channels)).ToArray();
        }
        finally
        {
            Raylib.UnloadWave(wave);
        }
    }

    public void Frame(double seconds) { }

    public void Dispose()
    {
        heard = null;
        Raylib.UnloadAudioStream(stream);
        Raylib.CloseAudioDevice();
    }
}
