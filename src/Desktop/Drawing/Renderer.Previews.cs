namespace Duskline.Desktop;

// Cameras that draw into a texture: soldiers in the menu, models on cards.
public sealed unsafe partial class Renderer
{
    readonly Dictionary<RenderTarget, Preview> previews = [];

    /// <summary>A texture target: drawn with four samples a pixel, so that small previews have clean edges.</summary>
    sealed class Preview
    {
        public readonly List<uint> Textures = [],
            Targets = [],
            Buffers = [];
        public uint Samples,
            Result;
        public int Width,
            Height;

        public void Free()
        {
            Gl.Free(Gl.DeleteFramebuffers, Targets);
            Gl.Free(Gl.DeleteRenderbuffers, Buffers);
            Gl.Free(Gl.DeleteTextures, Textures);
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
            previews[target] = preview = Make(width, height);
            target.DriverId = preview.Textures[0];
        }
        DrawView(view, preview.Samples, width, height);
        Copy(preview.Samples, preview.Result, width, height);
    }

    /// <summary>
    /// Draws a little of everything, unseen: drivers finish a program only when it first draws, and the first chest or
    /// the first shot would wait for it.
    /// </summary>
    public void Rehearse()
    {
        var all = new View { SpriteCount = 1, RibbonCornerCount = 3 };
        foreach (var surface in Enum.GetValues<Surface>())
            (surface < Surface.Mark ? all.Solid : all.Decals).Add(new(Mesh: 0, FirstRow: 0, Count: 1, surface));
        all.Edges.AddRange(all.Solid);
        Enter();
        DrawView(all, targets.World, targets.Width, targets.Height);
        all.IsPreview = true;
        all.Decals.Clear();
        var target = new RenderTarget(8, 8);
        DrawInto(target, all);
        target.Release();
        Leave();
    }

    static Preview Make(int width, int height)
    {
        var preview = new Preview { Width = width, Height = height };
        uint texture = Gl.Texture(width, height, Gl.Rgba8, Gl.Rgba, Gl.Byte);
        preview.Textures.Add(texture);
        preview.Targets.Add(preview.Result = Gl.Target(texture));
        preview.Targets.Add(preview.Samples = Gl.Make(Gl.GenFramebuffers));
        Gl.BindFramebuffer(Gl.Framebuffer, preview.Samples);
        foreach (var (place, format) in new[] { (Gl.ColourAttachment, Gl.Rgba8), (Gl.DepthAttachment, Gl.Depth24) })
        {
            uint buffer = Gl.Make(Gl.GenRenderbuffers);
            preview.Buffers.Add(buffer);
            Gl.BindRenderbuffer(Gl.Renderbuffer, buffer);
            Gl.RenderbufferStorageMultisample(Gl.Renderbuffer, 4, format, width, height);
            Gl.FramebufferRenderbuffer(Gl.Framebuffer, place, Gl.Renderbuffer, buffer);
        }
        Gl.Check();
        return preview;
    }

    static void Copy(uint from, uint to, int width, int height)
    {
        Gl.BindFramebuffer(Gl.ReadFramebuffer, from);
        Gl.BindFramebuffer(Gl.DrawFramebuffer, to);
        Gl.BlitFramebuffer(0, 0, width, height, 0, 0, width, height, Gl.ColourBit, Gl.Nearest);
    }
}
