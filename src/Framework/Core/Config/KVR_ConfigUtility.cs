namespace Duskline.Framework;

/// <summary>Finds settings assets by the name of their class.</summary>
public static class KVR_ConfigUtility
{
    /// <summary>The asset at "Config/" and the short class name; null when there is none.</summary>
    public static T? LoadConfig<T>()
        where T : Asset => Assets.Load<T>("Config/" + ShortName(typeof(T)));

    /// <summary>For settings that a game can't begin without. Throws <see cref="ContentException"/>.</summary>
    public static void Demand<T>()
        where T : Asset
    {
        if (LoadConfig<T>() is null)
            throw new ContentException(
                $"content/Config/{ShortName(typeof(T))}.yaml is missing or damaged. Your progress is safe. Please put "
                    + "the file back, or install the game again."
            );
    }

    /// <summary>
    /// The list of remote parameters that belongs to a package's settings; null when there is none.
    /// </summary>
    public static TList? LoadRemoteConfig<TList, TConfig>()
        where TList : Asset
        where TConfig : KVR_Config => Assets.Load<TList>("Remote/Remote" + ShortName(typeof(TConfig)));

    public static string ShortName(Type type) =>
        type.Name.Length > 4 && type.Name.StartsWith("KVR_", StringComparison.Ordinal)
            ? type.Name[4..]
            : type.Name;
}
