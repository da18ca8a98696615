namespace Duskline.Game;

/// <summary>Something that the crosshair is drawn to. Sits on the object of its collider.</summary>
public sealed class Targetable : Component
{
    public bool active = true;

    /// <summary>Where shots aim.</summary>
    public SceneObject? projectileTarget;

    /// <summary>The crosshair's colour while it lies over this.</summary>
    public Color reticleColor = new(1, 0, 0);
}
