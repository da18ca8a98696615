using System.Runtime.InteropServices;

namespace Duskline.Desktop;

public sealed unsafe partial class Renderer
{
    /// Without a graphics card one thread prepares the triangles and all others paint them: they shall begin early.
    const int PaintAfter = 15000;

    void Draw(List<Batch> batches, LitShaders shaders)
    {
        int painted = Triangles;
        foreach (ref readonly var batch in CollectionsMarshal.AsSpan(batches))
        {
            Draw(batch, shaders.Of(batch.Surface));
            if (Now.Fine || Triangles - painted < PaintAfter)
                continue;
            Gl.Flush();
            painted = Triangles;
        }
    }

    void Draw(List<Batch> batches, Shader plain, Shader skin)
    {
        foreach (ref readonly var batch in CollectionsMarshal.AsSpan(batches))
            Draw(batch, batch.Surface == Surface.Skin ? skin : plain);
    }

    void Draw(in Batch batch, Shader shader)
    {
        Use(shader);
        Gl.Uniform1i(shader.First, batch.FirstRow);
        Triangles += meshes.Draw(batch);
        Draws++;
    }

    void DrawView(View view, uint target, int width, int height)
    {
        Gl.BindFramebuffer(Gl.Framebuffer, target);
        Gl.Viewport(0, 0, width, height);
        var ground = view.Background;
        Gl.ClearColor(ground.R, ground.G, ground.B, ground.A);
        Gl.Clear(Gl.ColourBit | Gl.DepthBit);
        var shaders = view.IsPreview ? previewLit : lit;
        Draw(view.Solid, shaders);
        Gl.CullFace(Gl.Front);
        Draw(view.Edges, edge, skinEdge);
        Gl.CullFace(Gl.Back);
        Gl.DepthMask(0);
        if (!view.IsPreview)
            DrawSky(view);
        Gl.Enable(Gl.Blend);
        Gl.BlendFunc(Gl.One, Gl.OneMinusSourceAlpha);
        Gl.Enable(Gl.DepthOffset);
        Gl.PolygonOffset(-1, -2);
        Draw(view.Decals, shaders);
        Gl.Disable(Gl.DepthOffset);
        DrawLights(view);
        Gl.Disable(Gl.Blend);
        Gl.DepthMask(1);
        Gl.BindVertexArray(meshes.Corners);
    }

    void DrawSky(View view)
    {
        Gl.Disable(Gl.Culling);
        Use(sky);
        Matrix4x4.Invert(view.LookAndLens, out var back);
        Gl.UniformMatrix4fv(skyBack, 1, 0, (float*)&back);
        Gl.BindVertexArray(nothing);
        Gl.DrawArrays(Gl.Triangles, 0, 3);
        Gl.BindVertexArray(meshes.Corners);
        Gl.Enable(Gl.Culling);
    }

    // Smoke and light in one sorted draw, then trails.
    void DrawLights(View view)
    {
        Gl.Disable(Gl.Culling);
        if (view.SpriteCount > 0)
        {
            Gl.BindVertexArray(nothing);
            Use(sprite);
            Gl.Uniform1i(sprite.First, view.FirstSprite);
            Gl.DrawArraysInstanced(Gl.TriangleStrip, 0, 4, view.SpriteCount);
            Draws++;
        }
        if (view.RibbonCornerCount > 0)
        {
            Gl.BindVertexArray(ribbonCorners);
            Use(ribbon);
            Gl.DrawArrays(Gl.Triangles, view.FirstRibbonCorner, view.RibbonCornerCount);
            Draws++;
        }
        Gl.Enable(Gl.Culling);
    }

    readonly Dictionary<RenderTarget, Preview> previews = [];

    /// <summary>A texture target: drawn with four samples a pixel, so that small previews have clean edges.</summary>
    sealed class Preview
    {
        public readonly List<uint> Textures = [],
            Targets = [],
            Buffers = [];
        public uint Samples,
            Result;
    }

    /// <summary>Gives back the memory of pictures that nobody shows any more.</summary>
    void FreePreviews(bool all)
    {
        foreach (var (target, preview) in previews)
        {
            if (!all && !target.Released)
                continue;
            previews.Remove(target);
            target.DriverId = 0;
            Gl.Free(Gl.DeleteFramebuffers, preview.Targets);
            Gl.Free(Gl.DeleteRenderbuffers, preview.Buffers);
            Gl.Free(Gl.DeleteTextures, preview.Textures);
        }
    }

    void DrawInto(RenderTarget target, View view)
    {
        if (!previews.TryGetValue(target, out var preview))
            previews[target] = preview = Make(target);
        DrawView(view, preview.Samples, target.Width, target.Height);
        Copy(preview.Samples, preview.Result, target.Width, target.Height);
    }

    static Preview Make(RenderTarget target)
    {
        var preview = new Preview();
        uint texture = Gl.Texture(target.Width, target.Height, Gl.Rgba8, Gl.Rgba, Gl.Byte);
        preview.Textures.Add(texture);
        preview.Targets.Add(preview.Result = Gl.Target(texture));
        preview.Targets.Add(preview.Samples = Gl.Make(Gl.GenFramebuffers));
        Gl.BindFramebuffer(Gl.Framebuffer, preview.Samples);
        foreach (var (place, format) in new[] { (Gl.ColourAttachment, Gl.Rgba8), (Gl.DepthAttachment, Gl.Depth24) })
        {
            uint buffer = Gl.Make(Gl.GenRenderbuffers);
            preview.Buffers.Add(buffer);
            Gl.BindRenderbuffer(Gl.Renderbuffer, buffer);
            Gl.RenderbufferStorageMultisample(Gl.Renderbuffer, 4, format, target.Width, target.Height);
            Gl.FramebufferRenderbuffer(Gl.Framebuffer, place, Gl.Renderbuffer, buffer);
        }
        Gl.Check();
        target.DriverId = texture;
        return preview;
    }

    static void Copy(uint from, uint to, int width, int height)
    {
        Gl.BindFramebuffer(Gl.ReadFramebuffer, from);
        Gl.BindFramebuffer(Gl.DrawFramebuffer, to);
        Gl.BlitFramebuffer(0, 0, width, height, 0, 0, width, height, Gl.ColourBit, Gl.Nearest);
    }
}
