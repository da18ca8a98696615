using BenchmarkDotNet.Attributes;

namespace Duskline.Benchmarks;

/// <summary>The same figures, measured at length.</summary>
// In this process: the tool looks for a project file named like the assembly, and ours differ.
[InProcess]
[MemoryDiagnoser]
public class Thorough
{
    public static IEnumerable<Figure> All => Figure.All();

    [ParamsSource(nameof(All))]
    public Figure Figure { get; set; } = null!;

    [GlobalSetup]
    public void Prepare() => Figure.PrepareInNewWorld();

    [Benchmark]
    public void Run() => Figure.Run();

    [GlobalCleanup]
    public void CleanUp() => Figure.CleanUp();
}
