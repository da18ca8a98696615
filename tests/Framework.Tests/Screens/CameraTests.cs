using Duskline.Framework;
using quillmoor.gametools.runtime;

namespace Duskline.Tests.Screens;

public class CameraTests
{
    [Fact]
    public void A_flight_goes_on_when_the_longer_movement_ends_and_then_rests()
    {
        using var game = new TestHost();
        var (camera, flight) = Flight();
        int ends = 0;
        flight.OnCinematicEnd.Add(() => ends++);
        flight.PosAndRotQueue.Add(Step(new(10, 0, 0), 1, 2, 0.5f));
        flight.PosAndRotQueue.Add(Step(new(10, 5, 0), 1, 1, 0.5f));
        flight.FOVIdleAnim = true;
        flight.StartCinematic();
        game.Run(2.4f); // there after 1 s, turned after 2, rests until 2.5
        Assert.Equal(new Vector3(10, 0, 0), camera.Position);
        Assert.NotEqual(60, camera.Get<VirtualCamera>()!.Fov);
        game.Run(1.3f);
        Assert.Equal(new Vector3(10, 5, 0), camera.Position);
        Assert.Equal((0, true), (ends, camera.Active));
        game.Run(2);
        Assert.Equal((1, false, 60f), (ends, camera.Active, camera.Get<VirtualCamera>()!.Fov));
    }

    static (SceneObject, KVR_CinematicCameraSystem) Flight()
    {
        var camera = World.New("Flying camera");
        camera.Add<VirtualCamera>().Fov = 60;
        var holder = World.New("Flight");
        holder.SetActive(false);
        var flight = holder.Add<KVR_CinematicCameraSystem>();
        (flight.Camera, flight.cameraStartPos) = (camera, World.New("Start"));
        holder.SetActive(true);
        return (camera, flight);
    }

    static PosAndRot Step(Vector3 place, float move, float turn, float rest)
    {
        var there = World.New("There");
        there.Position = place;
        return new() { SetTransform = there, moveTime = move, rotateTime = turn, waitTime = rest };
    }

    [Fact]
    public void A_shake_replaces_the_last_one_and_leaves_the_camera_as_it_was()
    {
        using var game = new TestHost();
        var eye = World.New("Eye");
        eye.Add<Camera>();
        eye.Add<CameraBrain>();
        var first = Seen("First", 10);
        var holder = World.New("Shake");
        holder.SetActive(false);
        var shaker = holder.Add<KVR_CameraShakeController>();
        shaker.useCurrentPerlinAsBaseline = true;
        shaker.shakeSettings.Add(new() { Name = "Shot", Amplitude = 2, Duration = 0.2f });
        shaker.shakeSettings.Add(new() { Name = "Blast", Amplitude = -1, Frequency = 4, Duration = 0.2f });
        holder.SetActive(true);
        game.Frames(2);

        Assert.True(shaker.TryCamShot(" SHOT "));
        Assert.Equal(2, first.AmplitudeGain);
        game.Run(0.1f);
        Assert.True(shaker.TryCamShot("blast"));
        Assert.Equal((0, 4), (first.AmplitudeGain, first.FrequencyGain));
        game.Run(0.15f);
        Assert.Equal(4, first.FrequencyGain);
        game.Run(0.1f);
        Assert.Equal((0.5f, 1), (first.AmplitudeGain, first.FrequencyGain));

        // The view changes while it shakes: the one that is left must come to rest.
        shaker.CamShot("Shot");
        var second = Seen("Second", 20);
        game.Frames(2);
        shaker.CamShot("Shot");
        Assert.Equal((0.5f, 2), (first.AmplitudeGain, second.AmplitudeGain));
    }

    static CameraNoise Seen(string name, int priority)
    {
        var camera = World.New(name);
        camera.Add<VirtualCamera>().Priority = priority;
        var noise = camera.Add<CameraNoise>();
        noise.AmplitudeGain = 0.5f;
        return noise;
    }
}
