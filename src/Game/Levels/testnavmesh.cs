#pragma warning disable CS8981 // Scenes know it by this name.
namespace Duskline.Game;

/// <summary>For scene events: looks at all ground once more, at once.</summary>
public sealed class testnavmesh : Component
{
    public void Scan() => Nav.ScanAll();
}
