namespace Duskline.Engine;

/// <summary>
/// Where content lies: beside the program when published, else the nearest <c>content</c> folder upwards from it, as
/// in development and tests.
/// </summary>
public static class ContentFolder
{
    static readonly Lazy<string?> found = new(Search);
    static string? chosen;

    /// <summary>Null if there is none. Tests may name another.</summary>
    public static string? Path
    {
        get => chosen ?? found.Value;
        set => chosen = value;
    }

    /// <summary>A finished game brings its content along; only those who make it have the folder elsewhere.</summary>
    public static bool IsPublished => Path == System.IO.Path.Combine(AppContext.BaseDirectory, "content");

    static string? Search()
    {
        for (var at = new DirectoryInfo(AppContext.BaseDirectory); at is not null; at = at.Parent)
            if (Directory.Exists(System.IO.Path.Combine(at.FullName, "content")))
                return System.IO.Path.Combine(at.FullName, "content");
        return null;
    }
}
