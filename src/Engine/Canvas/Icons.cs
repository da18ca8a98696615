namespace Duskline.Engine;

/// <summary>The icons that texts may hold, by name: those of ui/icons.</summary>
static class Icons
{
    static readonly Dictionary<string, Sprite> known = [];

    [LiveOrNull]
    public static Sprite? Find(string name)
    {
        if (known.TryGetValue(name, out var icon))
            return icon;
        return null;
    }
}
