using System.Buffers.Binary;
using SkiaSharp;

namespace Duskline.Engine;

/// <summary>The fonts of this machine, for letters that the game's own lack.</summary>
static class SystemFonts
{
    /// <summary>
    /// The package's Linux library, which needs nothing installed, knows none of the system's fonts. To open them takes
    /// long, and open they take much memory: so only their letters are noted, and each is closed again.
    /// </summary>
    static readonly Lazy<List<(string File, List<(int First, int Last)> Letters)>> inFolders = new(() =>
        OperatingSystem.IsLinux() ? [.. Files().Select(file => (file, LettersIn(file)))] : []
    );

    /// <summary>Those of the whole machine first, then the player's own.</summary>
    internal static IEnumerable<string> Files() =>
        new[]
        {
            "/usr/share/fonts",
            "/usr/local/share/fonts",
            Path.Combine(Own(Environment.SpecialFolder.LocalApplicationData), "fonts"),
            Path.Combine(Own(Environment.SpecialFolder.UserProfile), ".fonts"),
        }
            .Where(Directory.Exists)
            .SelectMany(static folder =>
                Directory.EnumerateFiles(folder, "*", new EnumerationOptions { RecurseSubdirectories = true })
            )
            .Where(static file =>
                Path.GetExtension(file).ToLowerInvariant() is ".ttf" or ".otf" or ".ttc" or ".otc"
            );

    static string Own(Environment.SpecialFolder folder) =>
        Environment.GetFolderPath(folder, Environment.SpecialFolderOption.DoNotVerify);

    /// <summary>One that has the character, if there is one.</summary>
    public static FontFile? Find(int character) =>
        (SKFontManager.Default.MatchCharacter(character) ?? FindInFolders(character)) is { } typeface
            ? new FontFile(typeface)
            : null;

    static SKTypeface? FindInFolders(int character)
    {
        foreach (var (file, letters) in inFolders.Value)
        {
            if (!letters.Exists(row => character >= row.First && character <= row.Last))
                continue;
            if (SKTypeface.FromFile(file) is not { } typeface)
                continue;
            using var font = new SKFont(typeface);
            if (font.GetGlyph(character) != 0)
                return typeface;
            typeface.Dispose(); // a gap in the row
        }
        return null;
    }

    /// <summary>A font's own list of them. None when it can't be read.</summary>
    internal static List<(int First, int Last)> LettersIn(string file)
    {
        List<(int, int)> rows = [];
        using var typeface = SKTypeface.FromFile(file);
        if (typeface is null || !typeface.TryGetTableData(0x636D6170, out var list)) // "cmap"
            return rows;
        try
        {
            for (int i = 0; i < Short(2); i++)
            {
                int at = Long(8 + 8 * i);
                if (Short(at) == 4)
                    for (int size = Short(at + 6), last = at + 14, end = last + size; last < end; last += 2)
                        rows.Add((Short(last + size + 2), Short(last)));
                else if (Short(at) == 12)
                    for (int row = at + 16, end = row + 12 * Long(at + 12); row < end; row += 12)
                        rows.Add((Long(row), Long(row + 4)));
            }
        }
        catch (ArgumentOutOfRangeException)
        {
            // A damaged font: the rows so far are there.
        }
        return [.. rows.Distinct()]; // most fonts have two lists

        int Short(int at) => BinaryPrimitives.ReadUInt16BigEndian(list.AsSpan(at));
        int Long(int at) => BinaryPrimitives.ReadInt32BigEndian(list.AsSpan(at));
    }
}
