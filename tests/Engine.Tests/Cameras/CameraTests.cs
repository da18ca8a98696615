/*
 * Checks how a CameraBrain picks one of several virtual cameras and moves the drawing camera to
 * its view. At makes cameras that differ in place along X, priority and field of view, so X alone
 * tells which view is shown or how far a blend has come. Blends take half a second, 30 frames,
 * unless a test sets them to 0, and finished counts those that came to their end.
 */
namespace Duskline.Engine.Tests.Cameras;

public sealed class CameraTests : IDisposable
{
    readonly TestHost game = new();
    readonly CameraBrain brain;
    readonly Camera eye;
    int finished;

    public CameraTests()
    {
        var drawing = World.New("Camera");
        eye = drawing.Add<Camera>();
        brain = drawing.Add<CameraBrain>();
        brain.DefaultBlend = 0.5f;
        CameraBrain.BlendFinished += Count;
    }

    void Count() => finished++;

    public void Dispose() => game.Dispose();

    static VirtualCamera At(float x, int priority, float fov = 50)
    {
        var camera = World.New("View").Add<VirtualCamera>();
        camera.Object.LocalPosition = new(x, 0, 0);
        (camera.Priority, camera.Fov) = (priority, fov);
        return camera;
    }

    /// <summary>
    /// Where the picture is really taken from, not where a virtual camera stands.
    /// </summary>
    float X => brain.Object.Position.X;

    [Fact]
    public void Highest_priority_is_live_and_among_equals_the_one_switched_on_last()
    {
        // No blend time: each change is a cut and shows its result in the next frame.
        brain.DefaultBlend = 0;
        var low = At(1, 10);
        var first = At(2, 20);
        var second = At(3, 20);
        game.Frames(1);
        Assert.Equal(3, X);
        // Off and on again makes it the latest of the two with priority 20, so it takes over from
        // second.
        first.Enabled = false;
        first.Enabled = true;
        game.Frames(1);
        Assert.Equal(2, X);
        Assert.True(
            brain.IsLive(first) && brain.IsDominant(first) && !brain.IsLive(second) && !brain.IsLive(low)
        );
        Assert.Equal(2, finished); // cuts count
    }

    [Fact]
    public void Interrupted_blend_goes_on_from_the_view_of_the_moment()
    {
        At(0, 10, 60);
        game.Frames(1);
        // Even the first view of all counts as a finished change.
        Assert.Equal(1, finished);
        var aim = At(10, 20, 40);
        float last = X;
        float Step()
        {
            game.Frames(1);
            float way = Math.Abs(X - last);
            last = X;
            return way;
        }
        // 10 m in 30 frames is 0.33 m a frame on average; a step over 0.6 would be a jump. After
        // 15 frames place and field of view are half-way, near 5 and 50.
        for (int i = 0; i < 15; i++)
            Assert.InRange(Step(), 0, 0.6f);
        Assert.InRange(X, 4, 6);
        Assert.InRange(eye.Fov, 48, 52);
        Assert.True(brain.IsBlending && brain.IsDominant(aim));

        aim.Enabled = false; // half-way: back again
        for (int i = 0; i < 40; i++)
            Assert.InRange(Step(), 0, 0.6f);
        Assert.Equal(0, X);
        // One for the first view and one for the way back; the blend that was broken off isn't
        // counted.
        Assert.Equal(2, finished);
        Assert.False(brain.IsBlending);
    }

    [Fact]
    public void Camera_that_is_off_for_one_frame_cuts_to_its_new_place()
    {
        At(0, 10);
        var flight = At(100, 50);
        game.Frames(1);
        flight.Object.SetActive(false);
        game.Frames(1);
        // The view hasn't yet left 100 after this one frame, so the return needs no blend from
        // somewhere else and goes straight to 500.
        Assert.Equal(100, X);
        flight.Object.LocalPosition = new(500, 0, 0);
        flight.Object.SetActive(true);
        game.Frames(1);
        Assert.Equal(500, X);
        Assert.False(brain.IsBlending);
    }

    [Fact]
    public void Noise_stays_within_its_amplitude_and_fades_with_the_view()
    {
        var camera = At(0, 10);
        var noise = camera.Object.Add<CameraNoise>();
        // Amplitude is the full width of the swing: 2 allows from -1 to 1.
        var swing = new NoiseAxis { Frequency = 3, Amplitude = 2 };
        noise.Profile = new NoiseProfile { Position = { new() { X = swing } } };
        float low = 0,
            high = 0;
        for (int i = 0; i < 600; i++)
        {
            game.Frames(1);
            (low, high) = (Math.Min(low, X), Math.Max(high, X));
        }
        Assert.InRange(low, -1, -0.4f);
        Assert.InRange(high, 0.4f, 1);

        // It fades with the blend to a still view, and doesn't stop at once.
        game.Until(() => Math.Abs(X) > 0.5f);
        // Holds the noise where it is, so that only the blend can shrink the offset. Waiting for
        // more than 0.5 first keeps the division below meaningful.
        noise.FrequencyGain = 0;
        float before = X;
        At(0, 20);
        game.Frames(1);
        Assert.InRange(X / before, 0.9f, 1);
        game.Frames(40);
        // 41 frames are more than the blend takes, so nothing of the noise may be left.
        Assert.Equal(0, X);
    }
}
