using System.Runtime.CompilerServices;

namespace Duskline.Tests;

/// <summary>A game with a handful of things of its own, so that prices in the real one may change.</summary>
class Shelf : IDisposable
{
    public Shelf()
    {
        ContentFolder.Path = Path.Combine(Here(), "shelf");
        Game = new();
    }

    static string Here([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;

    public TestHost Game { get; }

    public virtual void Dispose()
    {
        ContentFolder.Path = null;
        Game.Dispose();
    }
}
