namespace Duskline.Engine;

/// <summary>
/// Everything that can be seen, in the world or on a canvas. Switch it off and only the picture of it goes.
/// </summary>
public abstract class Drawn : Component;
