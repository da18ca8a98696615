namespace Duskline.Desktop;

/// <summary>
/// The pictures between the world and the window. Made anew when the window or the quality changes.
/// </summary>
sealed unsafe class Targets
{
    public readonly record struct Picture(uint Target, uint Texture, int Width, int Height);

    readonly List<uint> textures = [],
        targets = [],
        buffers = [];

    /// <summary>
    /// The world is drawn here; <see cref="Scene"/> holds it afterwards with one sample a pixel.
    /// </summary>
    public readonly uint World;
    public readonly Picture Scene,
        Glow,
        GlowOther,
        WideGlow,
        WideGlowOther,
        Rays,
        Toned,
        Smoothed;
    public readonly int Width,
        Height;

    public Targets(int width, int height, int samples)
    {
        (Width, Height) = (width, height);
        if (samples > 1)
        {
            Scene = Make(1, Gl.Rgba16F, Gl.Rgba, Gl.Float);
            targets.Add(World = Gl.Make(Gl.GenFramebuffers));
            Gl.BindFramebuffer(Gl.Framebuffer, World);
            Samples(samples, Gl.ColourAttachment, Gl.Rgba16F);
            Samples(samples, Gl.DepthAttachment, Gl.Depth24);
            Gl.Check();
        }
        else
        {
            uint depth = Gl.DepthTexture(width, height);
            textures.Add(depth);
            Scene = Make(1, Gl.Rgba16F, Gl.Rgba, Gl.Float, depth);
            World = Scene.Target;
        }
        Glow = Make(4, Gl.SmallFloats, Gl.Rgb, Gl.Float);
        GlowOther = Make(4, Gl.SmallFloats, Gl.Rgb, Gl.Float);
        WideGlow = Make(16, Gl.SmallFloats, Gl.Rgb, Gl.Float);
        WideGlowOther = Make(16, Gl.SmallFloats, Gl.Rgb, Gl.Float);
        Rays = Make(4, Gl.SmallFloats, Gl.Rgb, Gl.Float);
        Toned = Make(1, Gl.Rgba8, Gl.Rgba, Gl.Byte);
        Smoothed = Make(1, Gl.Rgba8, Gl.Rgba, Gl.Byte);
        Gl.BindFramebuffer(Gl.Framebuffer, 0);
    }

    Picture Make(int part, uint format, uint channels, uint type, uint depth = 0)
    {
        int width = Math.Max(1, Width / part),
            height = Math.Max(1, Height / part);
        uint texture = Gl.Texture(width, height, format, channels, type);
        textures.Add(texture);
        uint target = Gl.Target(texture, depth);
        targets.Add(target);
        return new(target, texture, width, height);
    }

    void Samples(int samples, uint attachment, uint format)
    {
        uint buffer = Gl.Make(Gl.GenRenderbuffers);
        buffers.Add(buffer);
        Gl.BindRenderbuffer(Gl.Renderbuffer, buffer);
        Gl.RenderbufferStorageMultisample(Gl.Renderbuffer, samples, format, Width, Height);
        Gl.FramebufferRenderbuffer(Gl.Framebuffer, attachment, Gl.Renderbuffer, buffer);
    }

    public void Free()
    {
        Gl.Free(Gl.DeleteFramebuffers, targets);
        Gl.Free(Gl.DeleteRenderbuffers, buffers);
        Gl.Free(Gl.DeleteTextures, textures);
    }
}
