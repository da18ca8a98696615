/*
 * Measures the picture system's preparation alone, without a frame or any drawing. Prepare sets up
 * a camera, a light and 1000 objects that share 40 meshes, then makes sure that all of them are
 * seen. Run shifts every tenth object a little and prepares the picture again.
 */
using System.Numerics;
using Duskline.Engine;

namespace Duskline.Benchmarks;

/// <summary>A thousand crates, stones and walls in front of the camera, a tenth of them moving.</summary>
public sealed class Visible : Figure
{
    readonly List<SceneObject> moving = [];
    PictureSystem picture = null!;

    public override string Name => "Prepare 1000 visible objects for drawing, 100 of them moving";
    public override double GoalMicroseconds => 500;
    public override double GoalBytes => 0;

    public override void Prepare()
    {
        picture = World.Current.System<PictureSystem>();
        moving.Clear();
        var eye = World.New("Camera");
        eye.Tag = "MainCamera";
        eye.Add<Camera>();
        var sun = World.New("Sun");
        sun.LocalEuler = new(30, 20, 0);
        sun.Add<Light>();
        var meshes = new Mesh[40];
        for (int i = 0; i < meshes.Length; i++)
        {
            var build = new MeshBuilder(i);
            build.Box(default, new(0.4f, 0.4f, 0.4f), 0xA09080, 0.02f);
            meshes[i] = build.Build();
        }
        for (int i = 0; i < 1000; i++)
        {
            var thing = World.New("Thing");
            // Ten layers of 20 by 5 objects, two units apart in depth. Object 237 stands at x 3.5,
            // y -0.6 and z 16.
            thing.LocalPosition = new((i % 20 - 10) * 0.5f, (i / 20 % 5 - 2) * 0.6f, 12 + i / 100 * 2);
            thing.Add<MeshView>().Mesh = meshes[i % meshes.Length];
            if (i % 10 == 0)
                moving.Add(thing);
        }
        // The views must have been prepared before they are counted below, and first-time work is
        // done before measuring starts.
        for (int i = 0; i < 10; i++)
            Run();
        int seen = picture.Views[0].Solid.Sum(batch => batch.Count);
        if (seen != 1000)
            throw new InvalidOperationException($"Only {seen} objects are visible");
    }

    public override void Run()
    {
        // Enough to change the position, yet 100,000 calls shift a thing by only about one unit,
        // so it stays in view.
        foreach (var thing in moving)
            thing.LocalPosition += new Vector3(0, 0.00001f, 0);
        picture.Prepare();
    }
}
