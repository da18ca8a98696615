namespace Duskline.Desktop;

public sealed unsafe partial class Renderer
{
    readonly Shader shrink = new("shrink"),
        blur = new("blur"),
        rays = new("rays");
    Shader final = null!,
        smooth = null!;
    int[]? places;

    /// <summary>The developed picture where it is smaller than the window.</summary>
    uint small;

    void Fill(uint target, int width, int height)
    {
        Gl.BindFramebuffer(Gl.Framebuffer, target);
        Gl.Viewport(0, 0, width, height);
        Gl.DrawArrays(Gl.Triangles, 0, 3);
    }

    void Fill(Targets.Picture to) => Fill(to.Target, to.Width, to.Height);

    /// <summary>From the light of the world to the colours of the window, as a film would.</summary>
    void Develop(View view)
    {
        places ??=
        [
            shrink.Place("uPixel"),
            shrink.Place("uBright"),
            blur.Place("uPixel"),
            rays.Place("uSunAt"),
            final.Place("uStrength"),
            smooth.Place("uPixel"),
        ];
        var t = targets;
        Gl.Disable(Gl.DepthTest);
        Gl.Disable(Gl.Culling);
        Gl.BindVertexArray(nothing);
        if (t.World != t.Scene.Target)
            Copy(t.World, t.Scene.Target, t.Width, t.Height);
        var sun = Vector4.Transform(new Vector4(view.Eye + view.SunDirection, 1), view.LookAndLens);
        // As the view turns from the sun they fade: smeared from a place far beside the picture, they would lie over all
        // of it until the sun is behind the eye, and then be gone at once.
        float rayStrength = Now.Rays && view.SunColour != default ? Math.Clamp(sun.W * 2 - 0.3f, 0, 1) : 0;
        if (rayStrength > 0)
            SmearSky(new(sun.X / sun.W * 0.5f + 0.5f, sun.Y / sun.W * 0.5f + 0.5f));
        if (Now.Glow)
            Spread();
        Use(final);
        Gl.Uniform4f(places[4], Now.Glow ? 0.10f : 0, 0.40f * rayStrength, 0.92f, 0.8f);
        Show(4, t.Scene.Texture);
        Show(5, t.Glow.Texture);
        Show(6, t.WideGlow.Texture);
        Show(7, t.Rays.Texture);
        if (t.Width != windowWidth)
        {
            // Developing the small picture and letting the copy enlarge it is cheaper than the other way round.
            Fill(t.Toned);
            small = t.Toned.Target;
            if (Now.SmoothEdges)
            {
                Use(smooth);
                Gl.Uniform2f(places[5], 1f / t.Width, 1f / t.Height);
                Show(4, t.Toned.Texture);
                Fill(t.Smoothed);
                small = t.Smoothed.Target;
            }
            Enlarge();
        }
        else if (Now.SmoothEdges)
        {
            Fill(t.Toned);
            Use(smooth);
            Gl.Uniform2f(places[5], 1f / t.Width, 1f / t.Height);
            Show(4, t.Toned.Texture);
            Fill(0, windowWidth, windowHeight);
        }
        else
            Fill(0, windowWidth, windowHeight);
    }

    void Enlarge()
    {
        Gl.BindFramebuffer(Gl.ReadFramebuffer, small);
        Gl.BindFramebuffer(Gl.DrawFramebuffer, 0);
        var t = targets;
        Gl.BlitFramebuffer(0, 0, t.Width, t.Height, 0, 0, windowWidth, windowHeight, Gl.ColourBit, Gl.Linear);
    }

    void SmearSky(Vector2 sun)
    {
        var t = targets;
        Use(shrink);
        Gl.Uniform2f(places![0], 1f / t.Width, 1f / t.Height);
        Gl.Uniform1f(places[1], -1);
        Show(4, t.Scene.Texture);
        Fill(t.GlowOther);
        Use(rays);
        Gl.Uniform2f(places[3], sun.X, sun.Y);
        Show(4, t.GlowOther.Texture);
        Fill(t.Rays);
    }

    void Spread()
    {
        var t = targets;
        Use(shrink);
        Gl.Uniform2f(places![0], 1f / t.Width, 1f / t.Height);
        Gl.Uniform1f(places[1], 1.15f);
        Show(4, t.Scene.Texture);
        Fill(t.Glow);
        Gl.Uniform2f(places[0], 4f / t.Width, 4f / t.Height);
        Gl.Uniform1f(places[1], 0);
        Show(4, t.Glow.Texture);
        Fill(t.WideGlow);
        Blur(t.WideGlow, t.WideGlowOther);
        Blur(t.WideGlow, t.WideGlowOther);
        Blur(t.Glow, t.GlowOther);
    }

    void Blur(Targets.Picture picture, Targets.Picture other)
    {
        Use(blur);
        Gl.Uniform2f(places![2], 1f / picture.Width, 0);
        Show(4, picture.Texture);
        Fill(other);
        Gl.Uniform2f(places[2], 0, 1f / picture.Height);
        Show(4, other.Texture);
        Fill(picture);
    }
}
