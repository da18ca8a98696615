namespace Duskline.Game;

/// <summary>A hostage has no outline; who sets them all need not know.</summary>
public sealed partial class HostageController
{
    public void SetOutlineWidth(float width) { }
}
