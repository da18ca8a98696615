using System.Collections.Concurrent;

namespace Duskline.Game;

/// <summary>A piece of the street that is built from a few numbers when it wakes. Equal numbers give the same piece.</summary>
public abstract class BuiltPiece : Component
{
    public int Seed = 1;
    public bool CastsShadow = true;

    // The road comes round again and again: a house is built once, or memory would grow with every street.
    static readonly ConcurrentDictionary<string, Mesh> built = [];

    // A street that is asked for again while it is being built has a second thread at the same pieces, and a piece keeps
    // what its own two versions have in common.
    readonly Lock building = new();

    /// <summary>
    /// Builds all pieces below something that will be copied soon, on a thread of its own: those of a whole street take
    /// longer than a frame.
    /// </summary>
    public static Task BuildAhead(SceneObject template)
    {
        var pieces = new List<BuiltPiece>();
        template.GetAllInChildren(pieces, inactive: true);
        pieces.RemoveAll(piece => piece.FitsItsPlace || built.ContainsKey(piece.Numbers()));
        return Task.Run(() => pieces.ForEach(piece => piece.MeshOf(piece.Numbers())));
    }

    /// <summary>Looks different elsewhere, so it can't be built before it stands.</summary>
    protected virtual bool FitsItsPlace => false;

    Mesh MeshOf(string numbers)
    {
        lock (building)
            return built.TryGetValue(numbers, out var mesh) ? mesh : built[numbers] = Build();
    }

    protected override void Awake()
    {
        var view = Object.Add<MeshView>();
        view.CastsShadow = CastsShadow;
        view.Mesh = MeshOf(Numbers());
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
