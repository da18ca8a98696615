namespace Duskline.Engine;

/// <summary>
/// Keeps the virtual cameras that are on, and lets every brain choose among them once a frame.
/// </summary>
sealed class CameraSystem : IWorldSystem
{
    readonly List<VirtualCamera> cameras = [];
    readonly List<CameraBrain> brains = [];
    int turns;

    public void Attach(World world) => world.On(Phase.Cameras, Update);

    public int Add(VirtualCamera camera)
    {
        cameras.Add(camera);
        return ++turns;
    }

    public void Remove(VirtualCamera camera) => cameras.Remove(camera);

    public void Add(CameraBrain brain) => brains.Add(brain);

    public void Remove(CameraBrain brain) => brains.Remove(brain);

    /// <summary>The camera with the highest priority; among equals the one switched on last.</summary>
    [LiveOrNull]
    public VirtualCamera? Best
    {
        get
        {
            VirtualCamera? best = null;
            foreach (var camera in cameras)
                if (camera.Alive() && (!best.Alive() || Beats(camera, best)))
                    best = camera;
            return best;
        }
    }

    static bool Beats(VirtualCamera a, VirtualCamera b) =>
        a.Priority > b.Priority || a.Priority == b.Priority && a.Turn > b.Turn;

    void Update()
    {
        int finished = 0;
        for (int i = 0; i < brains.Count; i++)
            if (brains[i].Look(Best))
                finished++;
        // After all views are set: listeners may switch cameras and brains.
        for (; finished > 0; finished--)
            CameraBrain.RaiseBlendFinished();
        CameraBrain.RaiseCamerasUpdated();
    }
}
