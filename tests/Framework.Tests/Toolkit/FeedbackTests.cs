using Duskline.Framework;

namespace Duskline.Tests.Toolkit;

public class FeedbackTests
{
    [Fact]
    public void A_warning_shakes_the_gamepad_twice()
    {
        using var game = new TestHost();
        Assert.Equal([0, 52, 26, 52], KVR_HapticManager.GetVibrationPattern(HapticType.Warning, 1));
        Assert.Equal([0, 165, 0, 165], KVR_HapticManager.GetAmplitudes(HapticType.Warning, 1));

        var haptics = World.New("Haptics").Add<KVR_HapticManager>();
        var motors = game.World.System<VibrationSystem>();
        haptics.isInitialized = true;
        haptics.PlayHaptic(HapticType.Warning, 1);
        Assert.Equal((0, 0), motors.Strength); // no gamepad yet

        motors.HasMotors = true;
        haptics.PlayHaptic(HapticType.Warning, 2);
        var felt = new List<bool>();
        for (var frame = 0; frame < 10; frame++)
        {
            felt.Add(motors.Strength == (0.6f, 0.8f));
            game.Frames(1);
        }
        Assert.Equal([true, true, true, true, false, true, true, true, false, false], felt);

        haptics.SetHapticStatus(false);
        haptics.HapticPresets(9);
        Assert.Equal((0, 0), motors.Strength);
    }
}
