/*
 * Checks the model files themselves: format, winding of the faces, stance and skin of the soldier,
 * and smoothness of the clips. Load is also the way by which the other animation tests get their
 * models; it finds them through Folder, starting from the place of this source file.
 */
using System.Runtime.CompilerServices;

namespace Duskline.Engine.Tests.Animation;

public class ModelTests
{
    /// <summary>
    /// The compiler fills in the path of the calling source file. The first ".." takes off the file
    /// name, the other three lead up to the folder that holds both tests and content, so a caller
    /// at another depth must pass its own path.
    /// </summary>
    internal static string Folder([CallerFilePath] string here = "") =>
        Path.GetFullPath(Path.Combine(here, "../../../../content/models"));

    internal static Model Load(string name) => Model.Load(Path.Combine(Folder(), name + ".glb"));

    [Fact]
    public void Every_model_keeps_to_the_format_and_shows_its_outside()
    {
        foreach (var file in Directory.GetFiles(Folder(), "*.glb"))
        {
            var model = Model.Load(file, strict: true);
            foreach (var part in model.Meshes)
            {
                var (v, corners) = (part.Mesh.Vertices, part.Mesh.Indices);
                int inwards = 0;
                for (int i = 0; i < corners.Length; i += 3)
                {
                    var (a, b, c) = (v[corners[i]], v[corners[i + 1]], v[corners[i + 2]]);
                    // The cross product follows the order of the corners, the normals say where
                    // outside is. If the two point apart, the triangle is wound the wrong way.
                    var face = Vector3.Cross(b.Position - a.Position, c.Position - a.Position);
                    var outwards =
                        Vertex.UnpackNormal(a.Normal)
                        + Vertex.UnpackNormal(b.Normal)
                        + Vertex.UnpackNormal(c.Normal);
                    if (Vector3.Dot(face, outwards) < 0)
                        inwards++;
                }
                // Less than one triangle in a hundred may be turned; a mesh without triangles
                // fails too, as 0 < 0 is false.
                Assert.True(inwards * 100 < corners.Length / 3, $"{file}: {inwards} faces inside out");
            }
        }
    }

    [Fact]
    public void Soldier_stands_on_the_ground_faces_forward_and_has_his_right_hand_on_the_right()
    {
        _ = new World();
        var soldier = World.New("Soldier");
        soldier.LocalPosition = new(10, 0, 0);
        Load("hero").AddNodes(soldier);

        var skin = soldier.GetInChildren<SkinView>()!;
        var mesh = skin.Mesh!;
        Vector3 Bone(string name) => Array.Find(skin.Bones, b => b.Name == name)!.Position;
        // He stands at X = 10, so his right is +X and, by the next check, his front +Z.
        Assert.True(Bone("hand.R").X > 10.3f && Bone("hand.L").X < 9.7f);
        Assert.True(Bone("toe.R").Z > Bone("foot.R").Z);
        Assert.InRange(Load("hero").Bounds.Min.Y, -0.02f, 0.02f);
        for (int i = 0; i < skin.Bones.Length; i++) // in the rest pose no bone moves the mesh
        {
            // Bind matrix and bone cancel out at rest and leave only the soldier's own shift of 10
            // along X.
            var moved = Vector3.Transform(new(0.1f, 1, 0.2f), mesh.Binds[i] * skin.Bones[i].WorldMatrix);
            Assert.True((moved - new Vector3(10.1f, 1, 0.2f)).Length() < 1e-3f, skin.Bones[i].Name);
        }
        // The two weights, packed as low and high byte, must add up to exactly 255.
        Assert.All(mesh.Vertices, v => Assert.Equal(255u, (v.Weights & 255) + (v.Weights >> 8)));
    }

    /// <summary>A knee that passes the level, or a wrist held far round, once did so: for a frame the limb was torn.</summary>
    [Fact]
    public void Nobody_s_limb_turns_over_from_one_frame_to_the_next()
    {
        foreach (var clip in Load("human_clips").Clips)
        foreach (var bone in clip.Tracks)
            for (int i = 1; i < bone.Rotations.Length; i++)
            {
                // Compares neighbouring keys only; a track with fewer than two has nothing to
                // compare.
                float turn = Maths.Angle(bone.Rotations[i - 1], bone.Rotations[i]);
                Assert.True(turn < 65, $"{clip.Name}, frame {i}: {bone.Bone} turns by {turn:0} degrees");
            }
    }
}
