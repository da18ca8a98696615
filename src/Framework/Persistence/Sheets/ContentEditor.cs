namespace Duskline.Framework;

/// <summary>
/// Writes changed assets back to their content text. Lines about anything else stay as they are.
/// </summary>
static class ContentEditor
{
    /// <summary>Returns the files that it wrote.</summary>
    public static List<string> Save(string folder, IEnumerable<Asset> changed)
    {
        var values = changed.ToDictionary(asset => asset.Key, Texts);
        // A new game reads the assets as the files still have them.
        _ = new World();
        var files = new List<string>();
        foreach (var (key, fields) in values)
        {
            if (Assets.Load<Asset>(key) is not { } old)
                continue;
            var before = Texts(old);
            var news = fields.Where(field => !field.Value.SequenceEqual(before[field.Key])).ToList();
            if (news.Count == 0)
                continue;
            var file = Edit(folder, key, news);
            if (!files.Contains(file))
                files.Add(file);
        }
        return files;
    }

    static Dictionary<string, string[]> Texts(Asset asset) =>
        Fields
            .Of(asset.GetType())
            .ToDictionary(
                field => field.Name,
                field => ContentValueText.Lines(field.Name, field.GetValue(asset), "").ToArray()
            );

    static string Edit(string folder, string key, List<KeyValuePair<string, string[]>> fields)
    {
        var path = Path.Combine(folder, key + ".yaml");
        bool isOwnFile = File.Exists(path);
        if (!isOwnFile)
            path = Path.Combine(folder, Path.GetDirectoryName(key)! + ".yaml");
        var lines = File.ReadAllLines(path).ToList();

        int from = 1;
        int to = lines.Count;
        var indent = "";
        if (!isOwnFile)
        {
            int at = Find(lines, 1, lines.Count, "", Path.GetFileName(key));
            from = at + 1;
            to = EndOf(lines, at, lines.Count, "");
            indent = "  ";
            if (lines[at].Split(':', 2)[1].TrimStart().StartsWith('{'))
                throw new FormatException(
                    $"{path}({at + 1}): write '{Path.GetFileName(key)}' over several lines first"
                );
        }
        foreach (var (name, text) in fields)
        {
            var written = text.Select(line => indent + line).ToList();
            int at = Find(lines, from, to, indent, name);
            int end = at < 0 ? to : EndOf(lines, at, to, indent);
            if (at < 0)
                at = to;
            lines.RemoveRange(at, end - at);
            lines.InsertRange(at, written);
            to += written.Count - (end - at);
        }
        var unfinished = path + ".tmp";
        File.WriteAllLines(unfinished, lines);
        File.Move(unfinished, path, overwrite: true);
        return path;
    }

    /// <summary>
    /// The line that begins with this name, whose first letter may be small; -1 if there is none.
    /// </summary>
    static int Find(List<string> lines, int from, int to, string indent, string name) =>
        lines.FindIndex(from, to - from, line =>
            line.StartsWith(indent, StringComparison.Ordinal)
            && line.AsSpan(indent.Length) is [var first, .. var rest]
            && char.ToLowerInvariant(first) == char.ToLowerInvariant(name[0])
            && rest.StartsWith(name.AsSpan(1), StringComparison.Ordinal)
            && rest[(name.Length - 1)..].StartsWith(":")
        );

    /// <summary>Behind the last line that still belongs to the entry.</summary>
    static int EndOf(List<string> lines, int at, int to, string indent)
    {
        int end = at + 1;
        for (int i = at + 1; i < to; i++)
        {
            var rest = lines[i].Length > indent.Length ? lines[i][indent.Length] : ' ';
            if (rest is not (' ' or '-' or ']' or '}'))
                break;
            if (lines[i].Trim() != "")
                end = i + 1;
        }
        return end;
    }
}
