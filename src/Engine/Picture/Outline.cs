namespace Duskline.Engine;

/// <summary>
/// The drawn edge round people and pickups, over everything below its object, things in their hands included.
/// </summary>
public sealed class Outline : Component
{
    /// <summary>Near black; red on the chosen target, amber on waiting loot.</summary>
    public Color Color = new(0.11f, 0.1f, 0.126f);

    /// <summary>Pixels at 720 lines; 0 = none, −1 = the usual one, thinner far away.</summary>
    [Main]
    public float Width = -1;

    public void SetWidth(float width) => Width = width;

    protected internal override void OnEnable() => PictureSystem.Here.Outlines.Add(this);

    protected internal override void OnDisable() => PictureSystem.Here.Outlines.Remove(this);
}
