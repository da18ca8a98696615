namespace Duskline.Game;

/// <summary>For scenes that turn him; he turns by himself.</summary>
public sealed partial class GoPointAndShot
{
    public void RotateToTarget() { }
}
