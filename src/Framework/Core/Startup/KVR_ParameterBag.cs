namespace Duskline.Framework;

/// <summary>Free values that a profile hands to a step.</summary>
public sealed class KVR_ParameterBag
{
    [Authored] List<KVR_Parameter> _parameters = [];

    public IReadOnlyList<KVR_Parameter> Parameters => _parameters;

    public string GetValue(string key, string defaultValue)
    {
        int at = Find(key);
        return at < 0 ? defaultValue : _parameters[at].Value;
    }

    public void SetValue(string key, string value)
    {
        int at = Find(key);
        if (at < 0)
            _parameters.Add(new(key, value));
        else
            _parameters[at] = new(key, value);
    }

    public bool ContainsKey(string key) => Find(key) >= 0;

    int Find(string key) => _parameters.FindIndex(parameter => parameter.Key == key);
}

/// <summary>A setting of a start-up step, as text.</summary>
public struct KVR_Parameter(string? key, string? value)
{
    [Authored] string? _key = key;
    [Authored] string? _value = value;

    public readonly string Key => _key ?? "";
    public readonly string Value => _value ?? "";
}
