using System.Runtime.InteropServices;

namespace Duskline.Desktop;

/// <summary>The motors of a gamepad as the Linux kernel offers them: an effect is loaded once, then played.</summary>
sealed unsafe partial class LinuxMotors(int device) : IMotors
{
    const string Devices = "/dev/input";
    const int ReadAndWrite = 2,
        DoNotWait = 0x800;
    const ushort ForceFeedback = 0x15;
    const ushort Rumble = 0x50;

    // What the device can do, and loading an effect.
    const nuint AskEffects = 0x80104535,
        Load = 0x40304580;

    /// <summary>Longer than any pattern; ends by itself should the game hang.</summary>
    const ushort Milliseconds = 5000;

    Effect effect = new() { Kind = Rumble, Id = -1, Length = Milliseconds };

    public static IMotors? Find()
    {
        if (!Directory.Exists(Devices))
            return null;
        byte* effects = stackalloc byte[16];
        // Others than gamepads don't open for players, or have no motors.
        foreach (string file in Directory.GetFiles(Devices, "event*"))
        {
            int device = open(file, ReadAndWrite | DoNotWait);
            if (device < 0)
                continue;
            if (ioctl(device, AskEffects, effects) >= 0 && (effects[Rumble / 8] & 1 << Rumble % 8) != 0)
                return new LinuxMotors(device);
            _ = close(device);
        }
        return null;
    }

    public bool Set(float low, float high)
    {
        bool on = low > 0 || high > 0;
        if (on)
        {
            (effect.Low, effect.High) = ((ushort)(low * ushort.MaxValue), (ushort)(high * ushort.MaxValue));
            fixed (Effect* loaded = &effect)
                if (ioctl(device, Load, loaded) < 0)
                    return false;
        }
        if (effect.Id < 0)
            return true;
        var play = new Event { Kind = ForceFeedback, Id = (ushort)effect.Id, Times = on ? 1 : 0 };
        return write(device, &play, (nuint)sizeof(Event)) == sizeof(Event);
    }

    /// <summary>The kernel ends what plays.</summary>
    public void Dispose() => _ = close(device);

    [StructLayout(LayoutKind.Explicit, Size = 48)]
    struct Effect
    {
        [FieldOffset(0)]
        public ushort Kind;

        [FieldOffset(2)]
        public short Id;

        [FieldOffset(10)]
        public ushort Length;

        [FieldOffset(16)]
        public ushort Low;

        [FieldOffset(18)]
        public ushort High;
    }

    [StructLayout(LayoutKind.Explicit, Size = 24)]
    struct Event
    {
        [FieldOffset(16)]
        public ushort Kind;

        [FieldOffset(18)]
        public ushort Id;

        [FieldOffset(20)]
        public int Times;
    }

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int open(string file, int how);

    [LibraryImport("libc")]
    private static partial int ioctl(int device, nuint request, void* data);

    [LibraryImport("libc")]
    private static partial nint write(int device, void* data, nuint length);

    [LibraryImport("libc")]
    private static partial int close(int device);
}
