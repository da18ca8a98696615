namespace Duskline.Engine;

/// <summary>
/// A square of tiles that is kept around somebody. What comes into it is looked at once more; ground is never taken
/// away, as that is up to whoever added it.
/// </summary>
public sealed class NavWindow
{
    public Vector3 Centre;
    public Quaternion Turn = Quaternion.Identity;

    /// <summary>Metres; ground is looked at 2 m at a time.</summary>
    public float TileSize = 24;

    /// <summary>On each side.</summary>
    public int Tiles = 8;

    /// <summary>Without tiles it stays where it is.</summary>
    public bool IsTiled = true;

    /// <summary>All ground has been looked at since it was made.</summary>
    public bool IsScanned { get; internal set; }

    /// <summary>Moves it by whole tiles along its own axes.</summary>
    public void Shift(int x, int z)
    {
        Centre += Vector3.Transform(new Vector3(x, 0, z) * TileSize, Turn);
        Enter(x, Vector3.UnitX, Vector3.UnitZ);
        Enter(z, Vector3.UnitZ, Vector3.UnitX);
    }

    /// <summary>The rows of tiles that are new on the side towards which it moved.</summary>
    void Enter(int rows, Vector3 along, Vector3 across)
    {
        if (rows == 0)
            return;
        float half = Tiles * TileSize / 2;
        float edge = Math.Sign(rows) * half;
        float inner = edge - Math.Clamp(rows, -Tiles, Tiles) * TileSize;
        var (min, max) = (new Vector3(float.PositiveInfinity), new Vector3(float.NegativeInfinity));
        foreach (float a in (ReadOnlySpan<float>)[inner, edge])
        foreach (float b in (ReadOnlySpan<float>)[-half, half])
        {
            var corner = Centre + Vector3.Transform(along * a + across * b, Turn);
            (min, max) = (Vector3.Min(min, corner), Vector3.Max(max, corner));
        }
        Nav.Rescan(min, max);
    }
}
