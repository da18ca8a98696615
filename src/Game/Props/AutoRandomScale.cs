namespace Duskline.Game;

/// <summary>Makes children of one kind differ in size. For tools that dress a level.</summary>
public sealed class AutoRandomScale : Component
{
    public float minScale = 0.8f;
    public float maxScale = 1.2f;
    public bool useUniformScale = true;

    public void RandomizeChildScales()
    {
        if (Object.Children.Count == 0)
            return;
        if (minScale > maxScale)
            (minScale, maxScale) = (maxScale, minScale);
        foreach (var child in Object.Children)
            child.LocalScale = useUniformScale ? GetUniformScale() : GetPerAxisScale();
    }

    public Vector3 GetUniformScale() => new(Draw());

    public Vector3 GetPerAxisScale() => new(Draw(), Draw(), Draw());

    float Draw() => World.Random.Range(minScale, maxScale);
}
