using Duskline.Framework;

namespace quillmoor.gametools.runtime;

/// <summary>Which camera to shake, and how it moved before.</summary>
public sealed partial class KVR_CameraShakeController
{
    readonly List<CameraBrain> brains = [];
    readonly List<VirtualCamera> cameras = [];
    CameraNoise? _perlin;
    VirtualCamera? _resolvedCamera;
    NoiseProfile? _runtimeNoiseProfile;
    (float Amplitude, float Frequency, Vector3 PivotOffset) baseline;

    bool TryResolvePerlin()
    {
        if (ResolveTargetCamera().OrNull() is not { } target)
        {
            DebugKVR.LogError("There is no virtual camera to shake.", Category);
            return false;
        }
        if (target == _resolvedCamera && _perlin.Alive())
            return true;
        _resolvedCamera = target;
        _perlin = target.Get<CameraNoise>();
        if (!_perlin.Alive())
        {
            if (!autoAddNoiseIfMissing)
            {
                DebugKVR.LogError($"{target} has no CameraNoise.", Category);
                return false;
            }
            _perlin = target.Object.Add<CameraNoise>();
            _perlin.AmplitudeGain = 0;
            DebugKVR.LogWarning($"{target} had no CameraNoise; one was added.", Category);
        }
        if (!EnsureNoiseProfile(_perlin))
        {
            _resolvedCamera = null; // or the next shake would take it for ready
            return false;
        }
        baseline = useCurrentPerlinAsBaseline
            ? (Math.Max(0, _perlin.AmplitudeGain), Math.Max(0, _perlin.FrequencyGain), _perlin.PivotOffset)
            : default;
        ResetToBaseline();
        return true;
    }

    void ResetToBaseline()
    {
        if (_perlin.Alive())
            (_perlin.AmplitudeGain, _perlin.FrequencyGain, _perlin.PivotOffset) = baseline;
    }

    VirtualCamera? ResolveTargetCamera()
    {
        if (brains.Count == 0 || !brains[0].Alive())
        {
            brains.Clear();
            World.FindAll(brains);
        }
        // Mostly it is the same as for the last shot: no need to search the whole scene.
        foreach (var brain in brains)
            if (brain.Alive() && brain.IsActiveAndEnabled && brain.IsDominant(_resolvedCamera))
                return _resolvedCamera;
        cameras.Clear();
        World.FindAll(cameras);
        return FindLiveCameraFromBrain().OrNull()
            ?? targetCamera.OrNull()
            ?? (cameras.Count > 0 ? cameras[0] : World.Find<VirtualCamera>(inactive: true).OrNull());
    }

    VirtualCamera? FindLiveCameraFromBrain()
    {
        foreach (var brain in brains)
        {
            if (!brain.Alive() || !brain.IsActiveAndEnabled)
                continue;
            foreach (var camera in cameras)
                if (brain.IsDominant(camera))
                    return camera;
            foreach (var camera in cameras)
                if (brain.IsLive(camera))
                    return camera;
        }
        return null;
    }

    bool EnsureNoiseProfile(CameraNoise noise)
    {
        if (noise.Profile is not null)
            return true;
        if (fallbackNoiseProfile is null && !autoCreateRuntimeNoiseProfile)
        {
            DebugKVR.LogError(
                "Noise profile is missing. Assign fallbackNoiseProfile or switch on autoCreateRuntimeNoiseProfile.",
                Category
            );
            return false;
        }
        noise.Profile = fallbackNoiseProfile ?? (_runtimeNoiseProfile ??= CreateRuntimeNoiseProfile());
        DebugKVR.LogWarning($"{noise.Object} had no noise profile; it got {noise.Profile.Name}.", Category);
        return true;
    }

    static NoiseProfile CreateRuntimeNoiseProfile()
    {
        static NoiseAxis Axis(float frequency, float amplitude) =>
            new() { Frequency = frequency, Amplitude = amplitude };
        var profile = Assets.New<NoiseProfile>("Shake");
        profile.Position.Add(new() { X = Axis(0.2f, 0.25f), Y = Axis(0.3f, 0.25f), Z = Axis(0.2f, 0.1f) });
        profile.Rotation.Add(new() { X = Axis(0.9f, 1), Y = Axis(1.1f, 1.2f), Z = Axis(0.7f, 0.8f) });
        return profile;
    }
}
