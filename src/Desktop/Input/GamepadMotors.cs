using Raylib_cs;

namespace Duskline.Desktop;

/// <summary>Lets the motors of a gamepad do what the game asks for. Without one nothing happens.</summary>
sealed class GamepadMotors : IDisposable
{
    const int MostGamepads = 4;
    int gamepads;
    IMotors? motors;
    (float Low, float High) strength;

    /// <summary>Call it once a frame.</summary>
    public void Shake(VibrationSystem wanted, bool focused)
    {
        int count = 0;
        for (int i = 0; i < MostGamepads; i++)
            if (Raylib.IsGamepadAvailable(i))
                count++;
        if (count != gamepads)
        {
            gamepads = count;
            Forget();
            motors = count == 0 ? null : Find();
        }
        wanted.HasMotors = motors is not null;
        var now = focused ? wanted.Strength : default;
        if (motors is null || now == strength)
            return;
        strength = now;
        if (!motors.Set(now.Low, now.High))
            Forget();
    }

    static IMotors? Find() =>
        OperatingSystem.IsLinux() ? LinuxMotors.Find()
        : OperatingSystem.IsWindows() ? WindowsMotors.Find()
        : null;

    void Forget()
    {
        motors?.Dispose();
        motors = null;
        strength = default;
    }

    public void Dispose() => Forget();
}

/// <summary>The heavy (low) and the light (high) motor of one gamepad.</summary>
interface IMotors : IDisposable
{
    /// <summary>0 to 1 each. False if the gamepad has gone.</summary>
    bool Set(float low, float high);
}
