namespace Duskline.Engine;

/// <summary>Something drawn in its object's rectangle. Several on one object are drawn as written.</summary>
public abstract class Graphic : Drawn
{
    public Color Color = new(1, 1, 1);

    /// <summary>Takes taps, so that they don't reach what lies below.</summary>
    public bool Catches;

    /// <summary>Set by the button that it belongs to.</summary>
    internal Tone tone;

    /// <summary>What it would like to be when a layout asks; 0 = as the rectangle says.</summary>
    internal virtual Vector2 Wanted(float width) => default;

    internal abstract void Draw(DrawList list, Rect rect, in Plane plane, float alpha);

    protected internal override void OnEnable() => World.System<CanvasSystem>().Rebuild();

    protected internal override void OnDisable() => World.System<CanvasSystem>().Rebuild();
}
