using System.Text;

namespace Duskline.Framework;

/// <summary>
/// Comma-separated text as a table: quoted cells may hold commas, line ends and doubled quotes.
/// </summary>
public static class Csv
{
    /// <summary>Rows of equal width; a cell that a shorter line does not have is null.</summary>
    public static List<string?[]> Read(string text)
    {
        var lines = Lines(text.TrimStart('\uFEFF'));
        int width = lines.Count == 0 ? 0 : lines.Max(line => line.Count);
        var table = new List<string?[]>();
        foreach (var line in lines)
        {
            var row = new string?[width];
            line.CopyTo(row!);
            table.Add(row);
        }
        return table;
    }

    static List<List<string>> Lines(string text)
    {
        var lines = new List<List<string>>();
        var line = new List<string>();
        var cell = new StringBuilder();
        bool quoted = false;
        for (int i = 0; i < text.Length; i++)
        {
            char c = text[i];
            if (quoted)
            {
                if (c != '"')
                    cell.Append(c);
                else if (i + 1 < text.Length && text[i + 1] == '"')
                    cell.Append(text[i++]);
                else
                    quoted = false;
            }
            else if (c == '"')
                quoted = true;
            else if (c == ',')
                EndCell();
            else if (c is '\r' or '\n')
            {
                if (c == '\r' && i + 1 < text.Length && text[i + 1] == '\n')
                    i++;
                EndLine();
            }
            else
                cell.Append(c);
        }
        if (cell.Length > 0 || line.Count > 0)
            EndLine();
        return lines;

        void EndCell()
        {
            line.Add(cell.ToString());
            cell.Clear();
        }

        void EndLine()
        {
            EndCell();
            lines.Add(line);
            line = [];
        }
    }
}
