namespace Duskline.Game;

/// <summary>A piece of the street that is built from a few numbers when it wakes. Equal numbers give the same piece.</summary>
public abstract class BuiltPiece : Component
{
    public int Seed = 1;
    public bool CastsShadow = true;

    // The road comes round again and again: a house is built once, or memory would grow with every street.
    static readonly Dictionary<string, Mesh> built = [];

    protected override void Awake()
    {
        var view = Object.Add<MeshView>();
        view.CastsShadow = CastsShadow;
        var numbers = Numbers();
        if (!built.TryGetValue(numbers, out var mesh))
            built[numbers] = mesh = Build();
        view.Mesh = mesh;
    }

    /// <summary>All that decides how it looks.</summary>
    protected virtual string Numbers() =>
        string.Join(
            '|',
            GetType()
                .GetFields()
                .Select(field => field.GetValue(this))
                .Select(value => value is Array list ? string.Join(' ', list.Cast<object>()) : value)
                .Prepend(GetType().Name)
        );

    Mesh Build()
    {
        var build = new MeshBuilder(Seed);
        Build(build);
        var mesh = build.Build();
        var plain = new MeshBuilder(Seed);
        BuildFar(plain);
        if (plain.Vertices.Count > 0)
            mesh.Far = plain.Build();
        return mesh;
    }

    protected abstract void Build(MeshBuilder b);

    /// <summary>What stands in for it far away; nothing = the piece itself.</summary>
    protected virtual void BuildFar(MeshBuilder b) { }

    protected static uint Rgb(Color c) =>
        (uint)(c.R * 255 + 0.5f) << 16 | (uint)(c.G * 255 + 0.5f) << 8 | (uint)(c.B * 255 + 0.5f);
}
