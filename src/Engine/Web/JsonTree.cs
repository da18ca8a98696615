using System.Globalization;
using System.Text.Json;

namespace Duskline.Engine;

/// <summary>
/// A place in a JSON text that may not be there: members of nothing are nothing again. A text that holds JSON
/// itself can be walked into.
/// </summary>
public readonly struct JsonTree
{
    readonly JsonElement element;

    internal JsonTree(JsonElement element) => this.element = element;

    public bool Exists => element.ValueKind is not (JsonValueKind.Undefined or JsonValueKind.Null);

    /// <summary>Texts as they are, everything else as written in JSON; "" if missing.</summary>
    public string Text =>
        element.ValueKind == JsonValueKind.String ? element.GetString()!
        : Exists ? element.GetRawText()
        : "";

    /// <summary>0 if missing or no number.</summary>
    public double Number =>
        double.TryParse(Text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : 0;

    /// <summary>False if missing.</summary>
    public bool Flag => Text is "true" or "True" or "1";

    public JsonTree this[string member]
    {
        get
        {
            var inside = Inside;
            return inside.ValueKind == JsonValueKind.Object && inside.TryGetProperty(member, out var found)
                ? new(found)
                : default;
        }
    }

    public JsonTree this[int index]
    {
        get
        {
            var inside = Inside;
            return inside.ValueKind == JsonValueKind.Array && index >= 0 && index < inside.GetArrayLength()
                ? new(inside[index])
                : default;
        }
    }

    /// <summary>Items of a list; none for anything else.</summary>
    public IEnumerable<JsonTree> Items
    {
        get
        {
            var inside = Inside;
            if (inside.ValueKind == JsonValueKind.Array)
                foreach (var item in inside.EnumerateArray())
                    yield return new(item);
        }
    }

    /// <summary>Members with their names, in written order.</summary>
    public IEnumerable<(string Name, JsonTree Value)> Members
    {
        get
        {
            var inside = Inside;
            if (inside.ValueKind == JsonValueKind.Object)
                foreach (var member in inside.EnumerateObject())
                    yield return (member.Name, new(member.Value));
        }
    }

    JsonElement Inside
    {
        get
        {
            if (element.ValueKind != JsonValueKind.String)
                return element;
            try
            {
                using var document = JsonDocument.Parse(element.GetString()!);
                return document.RootElement.Clone();
            }
            catch (JsonException)
            {
                return default;
            }
        }
    }
}
