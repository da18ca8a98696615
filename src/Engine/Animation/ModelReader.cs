using System.Text.Json;
using SharpGLTF.Schema2;
using SharpGLTF.Validation;
using GltfNode = SharpGLTF.Schema2.Node;

namespace Duskline.Engine;

/// <summary>
/// Turns a .glb file into a <see cref="Model"/>. The file's world is right-handed and its models face +z, so
/// x is mirrored everywhere, and two corners of each triangle change places to keep the front in front.
/// </summary>
sealed class ModelReader
{
    readonly List<GltfNode> nodes = []; // parents first
    readonly Dictionary<GltfNode, int> numbers = [];

    public static Model Read(string path, bool strict)
    {
        var mode = strict ? ValidationMode.Strict : ValidationMode.Skip;
        var file = ModelRoot.Load(path, new ReadSettings { Validation = mode });
        return new ModelReader().Read(file, Path.ChangeExtension(path, ".json"));
    }

    Model Read(ModelRoot file, string marksFile)
    {
        foreach (var top in file.DefaultScene.VisualChildren)
            Visit(top);
        var meshes = new List<ModelMesh>();
        foreach (var node in nodes)
            if (node.Mesh is not null)
                meshes.Add(ReadMesh(node));
        using var marks = File.Exists(marksFile) ? JsonDocument.Parse(File.ReadAllBytes(marksFile)) : null;
        var clips = new List<AnimationClip>();
        foreach (var animation in file.LogicalAnimations)
            clips.Add(ReadClip(animation, marks));
        return new Model([.. nodes.Select(Convert)], [.. meshes], [.. clips]);
    }

    void Visit(GltfNode node)
    {
        numbers[node] = nodes.Count;
        nodes.Add(node);
        foreach (var child in node.VisualChildren)
            Visit(child);
    }

    ModelNode Convert(GltfNode node)
    {
        var pose = node.LocalTransform.GetDecomposed();
        int parent = node.VisualParent is { } p ? numbers[p] : -1;
        return new(node.Name, parent, Mirror(pose.Translation), Mirror(pose.Rotation), Tidy(pose.Scale));
    }

    ModelMesh ReadMesh(GltfNode node)
    {
        var build = new MeshBuilder();
        foreach (var part in node.Mesh.Primitives)
            PaletteMesh.Read(part, build);
        int[] bones = [];
        Matrix4x4[] binds = [];
        if (node.Skin is { } skin)
        {
            (bones, binds) = (new int[skin.JointsCount], new Matrix4x4[skin.JointsCount]);
            for (int i = 0; i < bones.Length; i++)
            {
                var (joint, bind) = skin.GetJoint(i);
                (bones[i], binds[i]) = (numbers[joint], Mirror(bind));
            }
        }
        var mesh = build.Build(binds);
        mesh.Key = node.Name;
        mesh.MakeLightVersion();
        return new(numbers[node], mesh, bones);
    }

    AnimationClip ReadClip(SharpGLTF.Schema2.Animation animation, JsonDocument? marks)
    {
        var tracks = new List<BoneTrack>();
        int frames = (int)MathF.Round(animation.Duration * AnimationClip.FramesPerSecond) + 1;
        foreach (var node in nodes)
        {
            var turns = animation.FindRotationChannel(node)?.GetRotationSampler()?.CreateCurveSampler(true);
            var places = animation
                .FindTranslationChannel(node)
                ?.GetTranslationSampler()
                ?.CreateCurveSampler(true);
            if (turns is null && places is null)
                continue;
            var rotations = new Quaternion[turns is null ? 0 : frames];
            var positions = new Vector3[places is null ? 0 : frames];
            for (int i = 0; i < rotations.Length; i++)
                rotations[i] = Mirror(turns!.GetPoint((float)i / AnimationClip.FramesPerSecond));
            for (int i = 0; i < positions.Length; i++)
                positions[i] = Mirror(places!.GetPoint((float)i / AnimationClip.FramesPerSecond));
            tracks.Add(new(node.Name, rotations, positions));
        }
        JsonElement about = default;
        bool known = marks?.RootElement.TryGetProperty(animation.Name, out about) == true;
        return new AnimationClip
        {
            Name = animation.Name,
            Length = animation.Duration,
            Loop = known && about.GetProperty("loop").GetBoolean(),
            GroundSpeed = known ? about.GetProperty("speed").GetSingle() : 0,
            Marks = known ? [.. about.GetProperty("events").EnumerateArray().Select(Mark)] : [],
            Tracks = [.. tracks],
        };
    }

    static ClipMark Mark(JsonElement e) =>
        new(e.GetProperty("time").GetSingle(), e.GetProperty("name").GetString()!);

    internal static Vector3 Mirror(Vector3 v) => new(-v.X, v.Y, v.Z);

    static Quaternion Mirror(Quaternion q) => Quaternion.Normalize(new(q.X, -q.Y, -q.Z, q.W));

    static Matrix4x4 Mirror(Matrix4x4 m)
    {
        m.M12 = -m.M12;
        m.M13 = -m.M13;
        m.M21 = -m.M21;
        m.M31 = -m.M31;
        m.M41 = -m.M41;
        return m;
    }

    // Exporters write 0.99999994 for 1, which would bend every child's matrix a little.
    static Vector3 Tidy(Vector3 scale) => (scale - Vector3.One).LengthSquared() < 1e-8f ? Vector3.One : scale;
}
