using System.Runtime.InteropServices;

namespace Duskline.Desktop;

/// <summary>The motors of a gamepad as Windows offers them.</summary>
sealed partial class WindowsMotors(uint gamepad) : IMotors
{
    const uint MostGamepads = 4;

    public static IMotors? Find()
    {
        try
        {
            for (uint i = 0; i < MostGamepads; i++)
            {
                var motors = new WindowsMotors(i);
                if (motors.Set(0, 0))
                    return motors;
            }
        }
        catch (DllNotFoundException)
        {
            // Some editions of Windows come without it.
        }
        return null;
    }

    public bool Set(float low, float high)
    {
        var speeds = new Speeds { Low = (ushort)(low * ushort.MaxValue), High = (ushort)(high * ushort.MaxValue) };
        return XInputSetState(gamepad, ref speeds) == 0;
    }

    public void Dispose() => Set(0, 0);

    struct Speeds
    {
        public ushort Low,
            High;
    }

    [LibraryImport("xinput1_4.dll")]
    private static partial uint XInputSetState(uint gamepad, ref Speeds speeds);
}
