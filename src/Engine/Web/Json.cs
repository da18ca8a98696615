using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Duskline.Engine;

/// <summary>
/// Records as JSON text, one member per field under the field's own name, in declaration order. Sets, maps
/// and assets are left out. Any thread.
/// </summary>
public static class Json
{
    static readonly JsonWriterOptions compact = new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };
    static readonly JsonWriterOptions wide = compact with { Indented = true };

    /// <summary>No text is written as "", no list as [], enums and 64-bit numbers as numbers.</summary>
    public static string Write(object record, bool indented = false)
    {
        using var bytes = new MemoryStream();
        using (var writer = new Utf8JsonWriter(bytes, indented ? wide : compact))
            JsonRecords.Write(writer, record, record.GetType());
        return Encoding.UTF8.GetString(bytes.GetBuffer(), 0, (int)bytes.Length);
    }

    /// <summary>
    /// A new record with what the text says; what it does not mention keeps its start value. Throws
    /// <see cref="JsonException"/> for a text that is no JSON or does not fit.
    /// </summary>
    public static T Read<T>(string text)
    {
        using var document = JsonDocument.Parse(text);
        return (T)(
            JsonRecords.Read(document.RootElement, typeof(T))
            ?? throw new JsonException("The text holds nothing")
        );
    }

    /// <summary>For texts of unknown shape: ask for any member, whether it is there or not.</summary>
    public static JsonTree Tree(string text)
    {
        using var document = JsonDocument.Parse(text);
        return new JsonTree(document.RootElement.Clone());
    }
}
