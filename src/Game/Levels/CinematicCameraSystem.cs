namespace Duskline.Game;

/// <summary>
/// Flies a camera through a list of places, for the menu's background and the way into a level.
/// </summary>
public sealed class CinematicCameraSystem : CameraFlight
{
    public override void StartCinematic()
    {
        if (useStartPos)
            CameraToStartPos();
        Begin();
    }

    public override void StopCinematic()
    {
        EndSteps();
        OnCinematicEnd.Raise();
        FOVIdleAnimation(false);
    }
}
