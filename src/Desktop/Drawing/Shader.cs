using System.Reflection;
using System.Text;
using System.Text.RegularExpressions;

namespace Duskline.Desktop;

/// <summary>A program for the graphics card, from one file under Shaders that holds both of its halves.</summary>
sealed unsafe partial class Shader
{
    public readonly uint Id;
    public readonly int First;

    public Shader(string name, params string[] defines)
    {
        Id = Gl.CreateProgram();
        uint vertex = Half(0x8B31, name, ["VERTEX", .. defines]);
        uint fragment = Half(0x8B30, name, ["FRAGMENT", .. defines]);
        Gl.AttachShader(Id, vertex);
        Gl.AttachShader(Id, fragment);
        Gl.LinkProgram(Id);
        int good;
        Gl.GetProgramiv(Id, 0x8B82, &good);
        if (good == 0)
            throw new InvalidOperationException($"{name}: {Message(Id, Gl.GetProgramInfoLog)}");
        Gl.DeleteShader(vertex);
        Gl.DeleteShader(fragment);
        Gl.UseProgram(Id);
        for (int unit = 0; unit < Units.Length; unit++)
            if (Place(Units[unit]) is >= 0 and var place)
                Gl.Uniform1i(place, unit);
        fixed (byte* block = "Frame\0"u8)
            if (Gl.GetUniformBlockIndex(Id, block) is var index && index != uint.MaxValue)
                Gl.UniformBlockBinding(Id, index, 0);
        First = Place("uFirst");
    }

    public void Free() => Gl.DeleteProgram(Id);

    // Every picture that a shader may read has its own place for the whole frame.
    static readonly string[] Units =
    [
        "uRows",
        "uShadow",
        "uHeightPicture",
        "uNoise",
        "uFrom",
        "uGlow",
        "uWideGlow",
        "uRays",
    ];

    public int Place(string name) => Gl.Place(Id, name);

    static uint Half(uint kind, string name, string[] defines)
    {
        var source = new StringBuilder("#version 330 core\n");
        foreach (string define in defines)
            source.Append("#define ").Append(define).Append('\n');
        source.Append(Text(name)).Append('\0');
        uint id = Gl.CreateShader(kind);
        fixed (byte* text = Encoding.UTF8.GetBytes(source.ToString()))
        {
            byte* start = text;
            Gl.ShaderSource(id, 1, &start, null);
        }
        Gl.CompileShader(id);
        int good;
        Gl.GetShaderiv(id, 0x8B81, &good);
        return good != 0
            ? id
            : throw new InvalidOperationException($"{name}.glsl: {Message(id, Gl.GetShaderInfoLog)}");
    }

    static string Message(uint id, delegate* unmanaged<uint, int, int*, byte*, void> read)
    {
        var text = new byte[4096];
        int length;
        fixed (byte* start = text)
            read(id, text.Length, &length, start);
        return Encoding.UTF8.GetString(text, 0, length);
    }

    static string Text(string name)
    {
        using var file =
            Assembly.GetExecutingAssembly().GetManifestResourceStream($"Shaders/{name}.glsl")
            ?? throw new InvalidOperationException($"There is no shader {name}.");
        return Include().Replace(new StreamReader(file).ReadToEnd(), match => Text(match.Groups[1].Value));
    }

    [GeneratedRegex(@"^#include (\w+)$", RegexOptions.Multiline)]
    private static partial Regex Include();
}
