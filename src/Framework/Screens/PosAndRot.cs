namespace Duskline.Framework;

/// <summary>One step of a camera flight.</summary>
public sealed class PosAndRot
{
    /// <summary>Where the camera goes.</summary>
    public SceneObject? SetTransform;
    public float delayStartTime;

    /// <summary>Seconds it rests there.</summary>
    public float waitTime;
    public float moveTime = 1;
    public Ease moveEase = Ease.Linear;
    public float rotateTime = 1;
    public Ease rotateEase = Ease.Linear;
    [State] public CameraFlight? _kvrCinematicCameraSystem;

    /// <summary>For whoever builds the flight: shows the view from here.</summary>
    public void TestCameraPos()
    {
        if (!_kvrCinematicCameraSystem.Alive())
            _kvrCinematicCameraSystem = World.Find<CameraFlight>();
        _kvrCinematicCameraSystem.OrNull()?.SetCameraPos(SetTransform);
    }
}
