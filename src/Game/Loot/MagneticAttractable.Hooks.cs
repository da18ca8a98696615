namespace Duskline.Game;

/// <summary>For scenes that want more than a pickup's own end.</summary>
public partial class MagneticAttractable
{
    public void SpawnFXAndDestroy() { }
}
