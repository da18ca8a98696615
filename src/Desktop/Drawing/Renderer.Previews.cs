namespace Duskline.Desktop;

// Cameras that draw into a texture: soldiers in the menu, models on cards.
public sealed unsafe partial class Renderer
{
    readonly Dictionary<RenderTarget, Preview> previews = [];

    /// <summary>What a preview's texture needs of the driver.</summary>
    sealed class Preview(int width, int height)
    {
        public readonly int Width = width,
            Height = height;
        public readonly uint Texture = Gl.Texture(width, height, Gl.Rgba8, Gl.Rgba, Gl.Byte);
        public uint Target;

        public void Free()
        {
            Gl.Free(Gl.DeleteFramebuffers, [Target]);
            Gl.Free(Gl.DeleteTextures, [Texture]);
        }
    }

    /// <summary>
    /// Previews are as large as on a display 1080 high. A smaller window would only shrink what was painted.
    /// </summary>
    static float PreviewScale => Math.Min(1, Screen.PixelHeight / (float)Screen.Height);

    /// <summary>Gives back the memory of pictures that nobody shows any more.</summary>
    void FreePreviews(bool all)
    {
        foreach (var (target, preview) in previews)
        {
            if (!all && !target.Released)
                continue;
            previews.Remove(target);
            target.DriverId = 0;
            preview.Free();
        }
    }

    void DrawInto(RenderTarget target, View view)
    {
        int width = Math.Max(1, (int)(target.Width * PreviewScale)),
            height = Math.Max(1, (int)(target.Height * PreviewScale));
        if (!previews.TryGetValue(target, out var preview) || preview.Width != width || preview.Height != height)
        {
            preview?.Free();
            previews[target] = preview = new(width, height);
            preview.Target = Gl.Target(target.DriverId = preview.Texture);
        }
        uint shared = Samples(width, height);
        Gl.Enable(Gl.ClipArea); // or all of it would be cleared for a small one
        Gl.Scissor(0, 0, width, height);
        DrawView(view, shared, width, height);
        Gl.Disable(Gl.ClipArea);
        Copy(shared, preview.Target, width, height);
    }

    uint samples;
    readonly List<uint> sampleBuffers = [];
    int samplesWidth,
        samplesHeight;

    /// <summary>
    /// All previews are drawn here, one after the other, with four samples a pixel, so that small ones have clean
    /// edges. It is so much memory that getting it would stop the picture each time a chest opens.
    /// </summary>
    uint Samples(int width, int height)
    {
        if (width <= samplesWidth && height <= samplesHeight)
            return samples;
        (samplesWidth, samplesHeight) = (Math.Max(width, samplesWidth), Math.Max(height, samplesHeight));
        if (samples == 0)
            samples = Gl.Make(Gl.GenFramebuffers);
        Gl.Free(Gl.DeleteRenderbuffers, sampleBuffers);
        Gl.BindFramebuffer(Gl.Framebuffer, samples);
        foreach (var (place, format) in new[] { (Gl.ColourAttachment, Gl.Rgba8), (Gl.DepthAttachment, Gl.Depth24) })
        {
            uint buffer = Gl.Make(Gl.GenRenderbuffers);
            sampleBuffers.Add(buffer);
            Gl.BindRenderbuffer(Gl.Renderbuffer, buffer);
            Gl.RenderbufferStorageMultisample(Gl.Renderbuffer, 4, format, samplesWidth, samplesHeight);
            Gl.FramebufferRenderbuffer(Gl.Framebuffer, place, Gl.Renderbuffer, buffer);
        }
        Gl.Check();
        return samples;
    }

    /// <summary>
    /// Draws a little of everything, unseen: drivers finish a program only when it first draws, and the first chest or
    /// the first shot would wait for it.
    /// </summary>
    public void Rehearse()
    {
        var all = new View { SpriteCount = 2, PuffCount = 1, RibbonCornerCount = 3 };
        foreach (var surface in Enum.GetValues<Surface>())
            foreach (bool lamps in (ReadOnlySpan<bool>)[false, true])
                (surface < Surface.Mark ? all.Solid : all.Decals).Add(new(Mesh: 0, FirstRow: 0, Count: 1, surface, lamps));
        all.Edges.AddRange(all.Solid);
        Enter();
        DrawView(all, targets.World, targets.Width, targets.Height);
        all.IsPreview = true;
        all.Decals.Clear();
        var target = new RenderTarget(1400, 1050); // as large as the one of an opening chest
        DrawInto(target, all);
        target.Release();
        Leave();
    }

    static void Copy(uint from, uint to, int width, int height)
    {
        Gl.BindFramebuffer(Gl.ReadFramebuffer, from);
        Gl.BindFramebuffer(Gl.DrawFramebuffer, to);
        Gl.BlitFramebuffer(0, 0, width, height, 0, 0, width, height, Gl.ColourBit, Gl.Nearest);
    }
}
