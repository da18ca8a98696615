namespace Duskline.Engine;

/// <summary>
/// Where content lies: beside the program when published, else the nearest <c>content</c> folder upwards from
/// it, as in development and tests.
/// </summary>
public static class ContentFolder
{
    const string Name = "content";

    static readonly Lazy<string?> found = new(Search);
    static string? chosen;

    /// <summary>Null if there is none. Tests may name another.</summary>
    public static string? Path
    {
        get => chosen ?? found.Value;
        set => chosen = value;
    }

    /// <summary>
    /// A finished game brings its content along; only those who make it have the folder elsewhere.
    /// </summary>
    public static bool IsPublished => Path == System.IO.Path.Combine(AppContext.BaseDirectory, Name);

    static string? Search()
    {
        for (var at = new DirectoryInfo(AppContext.BaseDirectory); at is not null; at = at.Parent)
            foreach (var folder in at.EnumerateDirectories(Name))
                // Some systems ignore case, and would take a folder of code called "Content".
                if (folder.Name == Name)
                    return folder.FullName;
        return null;
    }
}
