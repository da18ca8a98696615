using quillmoor.gametools.runtime;

namespace Duskline.Game;

/// <summary>Lets buttons, clips and other scene events shake the camera.</summary>
public sealed class CameraShakeBridge : Component
{
    public void ShakeCam(string shakePresetName) =>
        KVR_CameraShakeController.Instance.OrNull()?.CamShot(shakePresetName);
}
