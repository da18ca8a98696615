using System.Diagnostics;
using System.Globalization;
using System.Runtime;

namespace Duskline.Desktop;

/// <summary>
/// Writes what every frame took and why, a line each, for those who make the game faster. The driver finishes
/// each part before the next begins, and no frame waits for the display.
/// </summary>
public sealed unsafe class FrameTimes : IDisposable
{
    const string Head =
        "start s\tframe ms\tgame\tworld\tcanvas\twindow\tcompiling\tkB made\tcollections\ttriangles\tcalls";

    readonly StreamWriter file;
    readonly double sinceStart = (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds;
    readonly Stopwatch watch = Stopwatch.StartNew();
    readonly double[] ends = new double[5]; // of the parts, after the frame's own start
    int part;
    double compiled;
    long made;
    int collections;

    public FrameTimes(string path)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        file = new(path) { AutoFlush = true };
        file.WriteLine(Head);
    }

    public void Begin()
    {
        part = 0;
        ends[0] = watch.Elapsed.TotalMilliseconds;
        compiled = JitInfo.GetCompilationTime(currentThread: true).TotalMilliseconds;
        made = GC.GetAllocatedBytesForCurrentThread();
        collections = GC.CollectionCount(0);
    }

    /// <summary>
    /// Call it after the game, the world's picture, the canvas and the window, in this order.
    /// </summary>
    public void PartDone()
    {
        if (part > 0)
            Gl.Finish();
        ends[++part] = watch.Elapsed.TotalMilliseconds;
    }

    public void End(Renderer renderer)
    {
        while (part < 4)
            PartDone();
        var line = new StringWriter(CultureInfo.InvariantCulture);
        line.Write($"{(sinceStart + ends[0]) / 1000:F2}\t{ends[4] - ends[0]:F1}");
        for (int i = 0; i < 4; i++)
            line.Write($"\t{ends[i + 1] - ends[i]:F1}");
        line.Write($"\t{JitInfo.GetCompilationTime(currentThread: true).TotalMilliseconds - compiled:F1}");
        line.Write(
            $"\t{(GC.GetAllocatedBytesForCurrentThread() - made) / 1024}\t{GC.CollectionCount(0) - collections}"
        );
        line.Write($"\t{renderer.Triangles}\t{renderer.Draws}");
        file.WriteLine(line);
    }

    public void Dispose() => file.Dispose();
}
