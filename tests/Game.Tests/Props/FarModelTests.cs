using System.Numerics;

namespace Duskline.Game.Tests;

/// <summary>Without a graphics card lighter models stand in where one still sees them well.</summary>
public class FarModelTests
{
    /// <summary>Part of the picture.</summary>
    const float Unnoticed = 0.009f;

    [Theory, InlineData("street_1"), InlineData("yard_1"), InlineData("hall_1")]
    public void Nothing_changes_before_his_eyes_when_he_comes_near(string place)
    {
        using var game = new TestHost();
        game.StandAt(place, 0, onHisWay: true);
        var all = new List<MeshView>();
        World.FindAll(all);
        var faults = new List<string>();
        foreach (var view in all.Where(view => view is not SkinView).DistinctBy(view => view.Mesh))
        {
            if (view.Mesh is not { Far: { } far } mesh)
                continue;
            var thing = view.Object;
            var middle = thing.ToWorld(mesh.Centre);
            float distance = Detail.Simple.FarModels + mesh.Radius * thing.LocalScale.X;
            foreach (float turn in (ReadOnlySpan<float>)[-1.1f, 0.3f])
            {
                // Houses and walls show their front to the road.
                var eye = middle + distance * (thing.Right * MathF.Sin(turn) - thing.Forward * MathF.Cos(turn));
                eye.Y = 3;
                float changed = Sketch.Difference(new(mesh, thing.WorldMatrix, eye), new(far, thing.WorldMatrix, eye));
                if (changed > Unnoticed)
                    faults.Add($"{thing}: {changed:P1} of the picture");
            }
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }
}
