/*
 * Converts objects to and from JSON by walking their fields through reflection and keeps no state
 * of its own. Write and Read mirror each other: each picks a case for the value at hand and calls
 * itself for list items and fields. Both ask ItemOf what counts as a list and IsKept which fields
 * take part, so a change to either helper shifts the two directions together.
 */
using System.Collections;
using System.Globalization;
using System.Text.Json;

namespace Duskline.Engine;

/// <summary>Between records and JSON, field by field.</summary>
static class JsonRecords
{
    /// <summary>
    /// The declared type only decides how null looks and what a list holds; otherwise the value
    /// itself picks the case. Order matters: strings, bools, floats and doubles are IConvertible
    /// too, and further down a true would come out as 1 and a float of 1e30 would overflow decimal.
    /// </summary>
    public static void Write(Utf8JsonWriter writer, object? value, Type type)
    {
        switch (value)
        {
            case null when type == typeof(string):
                writer.WriteStringValue("");
                break;
            case null when ItemOf(type) is not null:
                writer.WriteStartArray();
                writer.WriteEndArray();
                break;
            case null:
                writer.WriteNullValue();
                break;
            case string text:
                writer.WriteStringValue(text);
                break;
            case bool flag:
                writer.WriteBooleanValue(flag);
                break;
            // JSON has no word for infinity.
            case float number:
                writer.WriteNumberValue(float.IsFinite(number) ? number : 0);
                break;
            case double number:
                writer.WriteNumberValue(double.IsFinite(number) ? number : 0);
                break;
            case Enum choice:
                writer.WriteNumberValue(Convert.ToInt64(choice, CultureInfo.InvariantCulture));
                break;
            case IConvertible number:
                writer.WriteNumberValue(number.ToDecimal(CultureInfo.InvariantCulture));
                break;
            case IList list:
                writer.WriteStartArray();
                // Items carry the list's item type along, so a null inside a List<string> becomes
                // "" as well.
                foreach (var item in list)
                    Write(writer, item, ItemOf(type)!);
                writer.WriteEndArray();
                break;
            default:
                writer.WriteStartObject();
                foreach (var field in Fields.Of(value.GetType()))
                    if (IsKept(field.FieldType))
                    {
                        writer.WritePropertyName(field.Name);
                        Write(writer, field.GetValue(value), field.FieldType);
                    }
                writer.WriteEndObject();
                break;
        }
    }

    public static object? Read(JsonElement from, Type type)
    {
        // An int? is treated as int from here on; a JSON null still comes back as null.
        type = Nullable.GetUnderlyingType(type) ?? type;
        switch (from.ValueKind)
        {
            case JsonValueKind.Null:
                return null;
            case JsonValueKind.Array when ItemOf(type) is { } item:
                return ReadList(from, type, item);
            case JsonValueKind.Object
                when ItemOf(type) is null && !type.IsPrimitive && type != typeof(string):
                return ReadRecord(from, type);
            case JsonValueKind.True or JsonValueKind.False when type == typeof(bool):
                return from.GetBoolean();
            // 1.5 fails TryGetInt64 and goes on as a double, while 9007199254740993 stays a long;
            // as a double it would end in 2.
            case JsonValueKind.Number when type.IsPrimitive || type.IsEnum:
                // Large whole numbers would lose their last digits as fractions.
                return Fit(from, type, from.TryGetInt64(out var whole) ? whole : (object)from.GetDouble());
            case JsonValueKind.String when type == typeof(string) || type.IsEnum:
                return Fit(from, type, from.GetString());
            default:
                throw new JsonException($"{from.ValueKind} does not fit {type.Name}");
        }
    }

    /// <summary>
    /// Turns three kinds of conversion failure into JsonException, with the cause kept inside;
    /// others pass through unchanged.
    /// </summary>
    static object? Fit(JsonElement from, Type type, object? value)
    {
        try
        {
            return Convert.To(type, value);
        }
        catch (Exception misfit)
            when (misfit is OverflowException or InvalidCastException or ArgumentException)
        {
            throw new JsonException($"{from} does not fit {type.Name}", misfit);
        }
    }

    static IList ReadList(JsonElement from, Type type, Type item)
    {
        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(item))!;
        foreach (var element in from.EnumerateArray())
            list.Add(Read(element, item));
        if (!type.IsArray)
            return list;
        // An array's length must be known when it is made, so the items are gathered in a list
        // first.
        var array = Array.CreateInstance(item, list.Count);
        list.CopyTo(array, 0);
        return array;
    }

    static object ReadRecord(JsonElement from, Type type)
    {
        var record = Types.Make(type);
        // A member that is missing or null leaves the field as Types.Make set it, and members
        // without a matching field are ignored.
        foreach (var field in Fields.Of(type))
            if (IsKept(field.FieldType) && from.TryGetProperty(field.Name, out var member))
                if (Read(member, field.FieldType) is { } value)
                    field.SetValue(record, value);
        return record;
    }

    /// <summary>
    /// int[] and List&lt;int&gt; both give int; a string, a dictionary or a class derived from
    /// List&lt;&gt; gives null.
    /// </summary>
    static Type? ItemOf(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>)
            ? type.GetGenericArguments()[0]
        : null;

    /// <summary>
    /// Lists are judged by their innermost item, so a List&lt;Asset[]&gt; is dropped like an Asset.
    /// DateTime must stay out because it is IConvertible, yet its ToDecimal throws.
    /// </summary>
    static bool IsKept(Type type)
    {
        if (ItemOf(type) is { } item)
            return IsKept(item);
        bool isCollection = type != typeof(string) && typeof(IEnumerable).IsAssignableFrom(type);
        bool isReference =
            typeof(Asset).IsAssignableFrom(type)
            || typeof(EngineObject).IsAssignableFrom(type)
            || typeof(SceneEventBase).IsAssignableFrom(type)
            || type.IsGenericType && type.GetGenericTypeDefinition() == typeof(AssetRef<>);
        return !isCollection && !isReference && type != typeof(DateTime);
    }
}
