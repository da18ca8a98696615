namespace Duskline.Engine;

/// <summary>A bone, a socket, a grip or the holder of a mesh. Parents stand before their children.</summary>
public sealed record ModelNode(string Name, int Parent, Vector3 Position, Quaternion Rotation, Vector3 Scale);

/// <summary>A mesh and the node it hangs on. A skin also names its bones, which are nodes too.</summary>
public sealed record ModelMesh(int Node, Mesh Mesh, int[] Bones);

/// <summary>What a .glb file holds, in the game's left-handed world: nodes, meshes and clips.</summary>
public sealed class Model : Asset
{
    public readonly ModelNode[] Nodes;
    public readonly ModelMesh[] Meshes;
    public readonly AnimationClip[] Clips;

    /// <summary>Around all meshes in the rest pose.</summary>
    public readonly Bounds Bounds = Bounds.Empty;

    internal Model(ModelNode[] nodes, ModelMesh[] meshes, AnimationClip[] clips)
    {
        Nodes = nodes;
        Meshes = meshes;
        Clips = clips;
        var places = new Matrix4x4[nodes.Length];
        for (int i = 0; i < nodes.Length; i++)
        {
            var node = nodes[i];
            places[i] = Matrix4x4.CreateScale(node.Scale) * Matrix4x4.CreateFromQuaternion(node.Rotation);
            places[i].Translation = node.Position;
            if (node.Parent >= 0)
                places[i] *= places[node.Parent];
        }
        foreach (var part in meshes)
        foreach (var vertex in part.Mesh.Vertices)
            Bounds = Bounds.With(Vector3.Transform(vertex.Position, places[part.Node]));
    }

    /// <summary>Reads a .glb file, and the marks of its clips from the .json beside it.</summary>
    /// <param name="strict">Tests refuse files that break the format; the game has no time for that.</param>
    public static Model Load(string path, bool strict = false) => ModelReader.Read(path, strict);

    /// <summary>The clip of that name, or null.</summary>
    public AnimationClip? Clip(string name) => Array.Find(Clips, c => c.Name == name);

    /// <summary>Hangs this model's nodes below an object, each mesh on its own node.</summary>
    public void AddNodes(SceneObject into)
    {
        var made = new SceneObject[Nodes.Length];
        for (int i = 0; i < made.Length; i++)
        {
            var node = Nodes[i];
            var parent = node.Parent < 0 ? into : made[node.Parent];
            made[i] = World.New(node.Name, parent);
            made[i].LocalPosition = node.Position;
            made[i].LocalRotation = node.Rotation;
            made[i].LocalScale = node.Scale;
        }
        foreach (var part in Meshes)
        {
            if (part.Bones.Length == 0)
            {
                made[part.Node].Add<MeshView>().Mesh = part.Mesh;
                continue;
            }
            var skin = made[part.Node].Add<SkinView>();
            skin.Mesh = part.Mesh;
            skin.Bones = Array.ConvertAll(part.Bones, bone => made[bone]);
        }
    }
}
