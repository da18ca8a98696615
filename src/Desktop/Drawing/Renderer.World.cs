using System.Runtime.InteropServices;

namespace Duskline.Desktop;

public sealed unsafe partial class Renderer
{
    /// <summary>
    /// Without a graphics card one thread prepares the triangles and all others paint them: they shall begin
    /// early.
    /// </summary>
    const int PaintAfter = 10000;

    void Draw(List<Batch> batches, LitShaders shaders)
    {
        int painted = Triangles;
        foreach (ref readonly var batch in CollectionsMarshal.AsSpan(batches))
        {
            Draw(batch, shaders.Of(batch));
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

    void DrawSprites(Shader shader, int first, int count)
    {
        if (count == 0)
            return;
        Use(shader);
        Gl.Uniform1i(shader.First, first);
        Gl.DrawArraysInstanced(Gl.TriangleStrip, 0, 4, count);
        Draws++;
    }

    // Smoke, lights, then trails.
    void DrawLights(View view)
    {
        Gl.Disable(Gl.Culling);
        Gl.BindVertexArray(nothing);
        DrawSprites(puff, view.FirstSprite, view.PuffCount);
        DrawSprites(spark, view.FirstSprite + view.PuffCount * 3, view.SpriteCount - view.PuffCount);
        if (view.RibbonCornerCount > 0)
        {
            Gl.BindVertexArray(ribbonCorners);
            Use(ribbon);
            Gl.DrawArrays(Gl.Triangles, view.FirstRibbonCorner, view.RibbonCornerCount);
            Draws++;
        }
        Gl.Enable(Gl.Culling);
    }
}
