namespace Duskline.Engine;

/// <remarks>All loaded scenes and what survived earlier ones, from the first root on.</remarks>
public sealed partial class World
{
    /// <summary>The first component of this class or interface in the world.</summary>
    [LiveOrNull]
    public static T? Find<T>(bool inactive = false)
        where T : class
    {
        foreach (var root in Current.roots)
            if (root.Alive() && root.GetInChildren<T>(inactive) is { } match)
                return match;
        return null;
    }

    public static void FindAll<T>(List<T> into, bool inactive = false)
        where T : class
    {
        foreach (var root in Current.roots)
            if (root.Alive())
                root.GetAllInChildren(into, inactive);
    }

    /// <summary>The first active object with exactly this tag.</summary>
    [LiveOrNull]
    public static SceneObject? FindTag(string tag)
    {
        foreach (var root in Current.roots)
            if (FindTag(root, tag) is { } match)
                return match;
        return null;
    }

    [LiveOrNull]
    static SceneObject? FindTag(SceneObject at, string tag)
    {
        if (!at.Alive() || !at.active)
            return null;
        if (at.Tag == tag)
            return at;
        foreach (var child in at.children)
            if (FindTag(child, tag) is { } match)
                return match;
        return null;
    }
}
