using System.Text;

namespace Duskline.Desktop;

static unsafe partial class Gl
{
    public static uint Make(delegate* unmanaged<int, uint*, void> generate)
    {
        uint id;
        generate(1, &id);
        return id;
    }

    public static void Free(delegate* unmanaged<int, uint*, void> delete, List<uint> ids)
    {
        foreach (uint id in ids)
            delete(1, &id);
        ids.Clear();
    }

    public static uint Texture(
        int width,
        int height,
        uint format,
        uint channels,
        uint type,
        void* pixels = null,
        bool smooth = true,
        bool repeat = false
    )
    {
        uint id = Make(GenTextures);
        BindTexture(Texture2D, id);
        TexImage2D(Texture2D, 0, (int)format, width, height, 0, channels, type, pixels);
        TexParameteri(Texture2D, 0x2800, (int)(smooth ? Linear : Nearest));
        TexParameteri(Texture2D, 0x2801, repeat ? 0x2703 : (int)(smooth ? Linear : Nearest));
        TexParameteri(Texture2D, 0x2802, repeat ? 0x2901 : 0x812F);
        TexParameteri(Texture2D, 0x2803, repeat ? 0x2901 : 0x812F);
        if (repeat)
            GenerateMipmap(Texture2D);
        return id;
    }

    public static uint DepthTexture(int width, int height) =>
        Texture(width, height, Depth24, Depth, UInt, smooth: false);

    /// <summary>Something to draw into; 0 = without colour or depth.</summary>
    public static uint Target(uint colour, uint depth = 0)
    {
        uint id = Make(GenFramebuffers);
        BindFramebuffer(Framebuffer, id);
        if (colour != 0)
            FramebufferTexture2D(Framebuffer, ColourAttachment, Texture2D, colour, 0);
        else
        {
            DrawBuffer(0);
            ReadBuffer(0);
        }
        if (depth != 0)
            FramebufferTexture2D(Framebuffer, DepthAttachment, Texture2D, depth, 0);
        Check();
        return id;
    }

    public static void Check()
    {
        uint state = CheckFramebufferStatus(Framebuffer);
        if (state != 0x8CD5)
            throw new NoPictureException($"The graphics driver refuses a picture of this kind ({state:x}).");
    }

    public static int Place(uint program, string name)
    {
        fixed (byte* text = Encoding.UTF8.GetBytes(name + "\0"))
            return GetUniformLocation(program, text);
    }
}
