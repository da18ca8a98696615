using System.Buffers.Binary;

namespace Duskline.Engine;

/// <summary>Colours as corners carry them.</summary>
static class Colors
{
    /// <summary>Four bytes as the graphics card reads them: red first.</summary>
    public static uint Pack(this Color color, float alpha = 1) =>
        Byte(color.R) | Byte(color.G) << 8 | Byte(color.B) << 16 | Byte(color.A * alpha) << 24;

    static uint Byte(float share) => (uint)(Math.Clamp(share, 0, 1) * 255 + 0.5f);

    /// <summary>From RRGGBB or RRGGBBAA.</summary>
    public static uint FromHex(uint hex, bool hasAlpha) =>
        BinaryPrimitives.ReverseEndianness(hasAlpha ? hex : hex << 8 | 255);

    public static uint Fade(this uint color, float alpha) =>
        color & 0xffffff | (uint)((color >> 24) * alpha + 0.5f) << 24;
}
