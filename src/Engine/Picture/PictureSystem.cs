namespace Duskline.Engine;

/// <summary>
/// What the next frame shows, as flat lists. Components enter and leave by themselves; a window turns the lists into
/// a picture, a test may simply read them.
/// </summary>
public sealed partial class PictureSystem : IWorldSystem
{
    public readonly List<Camera> Cameras = [];
    public readonly List<Light> Lights = [];
    public readonly List<Outline> Outlines = [];
    public readonly List<Emitter> Emitters = [];
    public readonly List<Trail> Trails = [];
    public readonly List<Line> Lines = [];
    public readonly List<Decal> Decals = [];
    public readonly List<MeshView> Views = [];
    public SkyMaterial Sky = new();
    public SkyMaterial Ambient = new();
    public FogSettings Fog = new();

    public void Attach(World world) { }

    internal void Add(Camera camera)
    {
        int at = Cameras.FindIndex(c => c.Order > camera.Order);
        Cameras.Insert(at < 0 ? Cameras.Count : at, camera);
    }

    internal void Add(MeshView view)
    {
        view.slot = Views.Count;
        Views.Add(view);
    }

    internal void Remove(MeshView view)
    {
        var last = Views[^1];
        Views[view.slot] = last;
        last.slot = view.slot;
        Views.RemoveAt(Views.Count - 1);
        view.slot = -1;
    }
}
