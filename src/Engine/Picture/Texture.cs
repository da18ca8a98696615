namespace Duskline.Engine;

/// <summary>A picture that the canvas can show: loaded from a file or drawn by a camera.</summary>
public abstract class Texture : Asset
{
    public int Width { get; protected set; }
    public int Height { get; protected set; }

    /// <summary>
    /// The number that the graphics driver knows this picture by; 0 until the window has made it.
    /// </summary>
    public uint DriverId { get; set; }
}

/// <summary>
/// A picture that a camera draws into. It exists at once, so that an image may show it before the first
/// frame.
/// </summary>
public sealed class RenderTarget : Texture
{
    public RenderTarget(int width, int height) => (Width, Height) = (width, height);

    public bool Released { get; private set; }

    /// <summary>Gives the memory back before the next frame. Twice is harmless.</summary>
    public void Release() => Released = true;
}
