using System.Collections.Concurrent;

namespace Duskline.Game;

/// <summary>A piece of the street that is built from a few numbers when it wakes. Equal numbers give the same piece.</summary>
public abstract class BuiltPiece : Component
{
    public int Seed = 1;
    public bool CastsShadow = true;

    /// <summary>How it looks, and where it is solid.</summary>
    sealed record Piece(Mesh Mesh, Bounds[] Walls);

    // The road comes round again and again: a house is built once, or memory would grow with every street.
    static readonly ConcurrentDictionary<string, Piece> built = [];
    readonly List<Bounds> walls = [];

    // A street that is asked for again while it is being built has a second thread at the same pieces.
    readonly Lock building = new();

    /// <summary>
    /// Builds all pieces below something that will be copied soon, on a thread of its own: those of a whole street take
    /// longer than a frame.
    /// </summary>
    public static Task BuildAhead(SceneObject template)
    {
        var pieces = new List<BuiltPiece>();
        template.GetAllInChildren(pieces, inactive: true);
        pieces.RemoveAll(piece => built.ContainsKey(piece.Numbers()));
        return Task.Run(() => pieces.ForEach(piece => piece.Built(piece.Numbers())));
    }

    Piece Built(string numbers)
    {
        lock (building)
            return built.TryGetValue(numbers, out var piece) ? piece : built[numbers] = Build();
    }

    protected override void Awake()
    {
        var view = Object.Add<MeshView>();
        view.CastsShadow = CastsShadow;
        var piece = Built(Numbers());
        view.Mesh = piece.Mesh;
        foreach (var wall in piece.Walls)
        {
            var solid = Object.Add<BoxCollider>();
            (solid.Center, solid.Size) = (wall.Centre, wall.Size);
        }
    }

    /// <summary>All that decides how it looks.</summary>
    string Numbers() =>
        string.Join(
            '|',
            GetType()
                .GetFields()
                .Select(field => field.GetValue(this))
                .Select(value => value is Array list ? string.Join(' ', list.Cast<object>()) : value)
                .Prepend(GetType().Name)
        );

    Piece Build()
    {
        walls.Clear();
        var mesh = Shape(Build);
        Bounds[] solid = [.. walls];
        Lighten(mesh);
        return new(mesh, solid);
    }

    protected Mesh Shape(Action<MeshBuilder> build)
    {
        var b = new MeshBuilder(Seed);
        build(b);
        return b.Build();
    }

    /// <summary>
    /// Bullets and people stop here, as at what <see cref="Build(MeshBuilder)"/> has just drawn. Its object needs the
    /// layer "Obstacle".
    /// </summary>
    protected void Solid(MeshBuilder b, Vector3 low, Vector3 high) =>
        walls.Add(new(Vector3.Transform(low, b.Place), Vector3.Transform(high, b.Place)));

    protected abstract void Build(MeshBuilder b);

    /// <summary>Makes what stands in for it far away.</summary>
    protected virtual void Lighten(Mesh mesh) => mesh.MakeLightVersion();

    protected static uint Rgb(Color c) =>
        (uint)(c.R * 255 + 0.5f) << 16 | (uint)(c.G * 255 + 0.5f) << 8 | (uint)(c.B * 255 + 0.5f);
}
