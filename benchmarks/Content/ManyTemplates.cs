/*
 * Measures how long a thousand template files take to read and build. Prepare writes the same text
 * into files spread over 20 temporary folders. Run moves them to a new name, starts an empty world
 * and has Assets check them, failing on the first mistake; CleanUp deletes them.
 */
using System.Text;
using Duskline.Engine;

namespace Duskline.Benchmarks;

sealed class ManyTemplates : Figure
{
    string folder = "";
    int round;

    public override string Name => "Read and build 1,000 template files of 60 lines";
    public override double GoalMicroseconds => 1_000_000;

    public override void Prepare()
    {
        folder = Directory.CreateTempSubdirectory("duskline-bench-").FullName;
        var text = new StringBuilder(
            "template: Stop\ntag: Stop\nBoxCollider: { size: [4, 2, 4], isTrigger: true }\n"
        );
        // Three lines of heading and 14 parts of four lines make 59. The empty line at the end of
        // the raw string gives the line break between two parts.
        for (int i = 0; i < 14; i++)
            text.Append(
                $"""
                /Part {i}:
                  at: [{i}, 0.5, 2]
                  Light: {ColourOf(i)}
                  /Inner: {"{ at: [0, 1, 0], turn: 90, SphereCollider: { radius: 0.4 }, Body: { mass: 3 } }"}

                """
            );
        for (int i = 0; i < 1000; i++)
        {
            var path = Path.Combine(folder, $"levels/{i % 20}");
            Directory.CreateDirectory(path);
            File.WriteAllText(Path.Combine(path, $"stop_{i}.yaml"), text.ToString());
        }
    }

    /// <summary>
    /// Adding 16 keeps the number at two digits, 16 to 29 for the 14 parts, so that the colour
    /// always has six.
    /// </summary>
    static string ColourOf(int i) => $"{{ color: FFAA{i + 16}, range: {i}.5, intensity: 0.5 }}";

    public override void Run()
    {
        // What was read once is kept under its folder's name.
        var next = $"{folder}-{++round}";
        Directory.Move(folder, next);
        // The field must follow the move, since the next Run and CleanUp start from it.
        folder = ContentFolder.Path = next;
        _ = new World();
        if (Assets.Check() is { Count: > 0 } mistakes)
            throw new InvalidOperationException(mistakes[0].ToString());
    }

    public override void CleanUp()
    {
        ContentFolder.Path = null;
        Directory.Delete(folder, recursive: true);
    }
}
