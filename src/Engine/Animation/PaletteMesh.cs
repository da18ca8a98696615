using SharpGLTF.Schema2;
using SkiaSharp;

namespace Duskline.Engine;

/// <summary>
/// Reads triangles whose corners point to colours in a palette picture. These become vertex colours, darkened
/// by the baked occlusion: no texture is left to bind.
/// </summary>
static class PaletteMesh
{
    public static void Read(MeshPrimitive part, MeshBuilder into)
    {
        Accessor? Find(string name) => part.GetVertexAccessor(name);
        var positions = Find("POSITION")!.AsVector3Array();
        var normals = Find("NORMAL")!.AsVector3Array();
        var places = Find("TEXCOORD_0")?.AsVector2Array();
        var shades = Find("COLOR_0")?.AsColorArray();
        var bones = Find("JOINTS_0")?.AsVector4Array();
        var weights = Find("WEIGHTS_0")?.AsVector4Array();
        using var colours = Picture(part, "BaseColor");
        using var surface = Picture(part, "MetallicRoughness");

        uint first = (uint)into.Vertices.Count;
        for (int i = 0; i < positions.Count; i++)
        {
            var place = places?[i] ?? default;
            uint rgb = Colour(colours, place);
            uint finish = Colour(surface, place); // glow, roughness, metal
            float shade = shades is null ? 1 : Soften(shades[i].X);
            float smoothness = surface is null ? 0 : 1 - (finish >> 8 & 255) / 255f;
            float glow = surface is null ? 0 : (finish >> 16) / 255f;
            var (who, share) = bones is null || weights is null ? (0, 255) : Strongest(bones[i], weights[i]);
            into.Vertices.Add(
                new Vertex
                {
                    Position = ModelReader.Mirror(positions[i]),
                    Normal = Vertex.PackNormal(ModelReader.Mirror(normals[i]), smoothness * smoothness),
                    Colour = Vertex.PackColour(rgb, shade, glow),
                    Bones = who,
                    Weights = share,
                }
            );
        }
        var corners = part.GetIndices();
        for (int i = 0; i + 2 < corners.Count; i += 3)
        {
            into.Indices.Add(first + corners[i]);
            into.Indices.Add(first + corners[i + 2]);
            into.Indices.Add(first + corners[i + 1]);
        }
    }

    static SKBitmap? Picture(MeshPrimitive part, string channel) =>
        part.Material?.FindChannel(channel)?.Texture?.PrimaryImage is { } image
            ? SKBitmap.Decode(image.Content.Content.Span)
            : null;

    static uint Colour(SKBitmap? picture, Vector2 at)
    {
        if (picture is null)
            return 0xFFFFFF;
        int x = Math.Clamp((int)(at.X * picture.Width), 0, picture.Width - 1);
        int y = Math.Clamp((int)(at.Y * picture.Height), 0, picture.Height - 1);
        var c = picture.GetPixel(x, y);
        return (uint)(c.Red << 16 | c.Green << 8 | c.Blue);
    }

    // Full occlusion would turn folds black. The root: colours are stored as the eye sees them, not linear.
    static float Soften(float occlusion) => MathF.Sqrt(1 - 0.6f * (1 - occlusion));

    // Two bones a vertex cost half of four, and nobody sees the difference.
    static (uint Bones, uint Weights) Strongest(Vector4 bones, Vector4 weights)
    {
        int a = 0;
        for (int k = 1; k < 4; k++)
            if (weights[k] > weights[a])
                a = k;
        int b = a == 0 ? 1 : 0;
        for (int k = 0; k < 4; k++)
            if (k != a && weights[k] > weights[b])
                b = k;
        uint share = (uint)(255 * weights[b] / (weights[a] + weights[b]));
        return ((uint)bones[a] | (uint)bones[b] << 8, 255 - share | share << 8);
    }
}
