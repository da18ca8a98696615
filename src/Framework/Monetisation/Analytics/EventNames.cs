namespace Duskline.Framework;

/// <summary>Names of events that are put together from parts.</summary>
static class EventNames
{
    /// <summary>The first two parts always; of the last three, an empty one ends it.</summary>
    public static string Join(
        string divider,
        string? first,
        string? second,
        params ReadOnlySpan<string?> more
    )
    {
        var name = first + divider + second;
        foreach (var part in more)
        {
            if (string.IsNullOrEmpty(part))
                break;
            name += divider + part;
        }
        return name;
    }
}
