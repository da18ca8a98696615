namespace Duskline.Engine;

/// <summary>A shape that rays hit and that trigger volumes notice.</summary>
public abstract class Collider : Component;
