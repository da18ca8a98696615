namespace Duskline.Game;

/// <summary>
/// Reads the notes from the writers' sheet: columns Order, ID, Title and Note below any heading.
/// </summary>
public static class NotebookSheetReader
{
    static readonly string[] typeNames = ["string", "int", "float", "bool"];

    /// <summary>Calls back with an empty list if there is nothing to read.</summary>
    public static void FillNotes(string sheetId, string gridId, Action<List<NotesData>>? callback)
    {
        if (sheetId == "" || gridId == "")
        {
            Log.Error("[NotebookSheetReader] sheetId/gridId is empty.");
            callback.Raise([]);
            return;
        }
        ReadSheets.GetTable(sheetId, gridId, table => callback.Raise(NotesOf(table)));
    }

    public static List<NotesData> ParseNotes(string csvText)
    {
        if (csvText.Count(letter => letter == '"') % 2 != 0)
            Log.Warning("[NotebookSheetReader] CSV ended while inside quotes.");
        return NotesOf(Csv.Read(csvText));
    }

    static List<NotesData> NotesOf(List<string?[]> table)
    {
        if (table.Count == 0)
            return [];
        int heading = table.FindIndex(row => Column(row, "ID") >= 0 && Column(row, "Note") >= 0);
        if (heading < 0)
        {
            Log.Error(
                "[NotebookSheetReader] Header row not found. Expected columns: Order, ID, Title, Note."
            );
            return [];
        }
        var names = table[heading];
        int first = heading + 1;
        if (first < table.Count && IsTypeDefinitionRow(table[first]))
            first++;
        var notes = new List<NotesData>();
        foreach (var row in table.Skip(first))
        {
            var note = new NotesData
            {
                Order = Value(row, names, "Order"),
                ID = Value(row, names, "ID"),
                Title = Value(row, names, "Title"),
                Note = Value(row, names, "Note"),
            };
            if (!string.IsNullOrWhiteSpace(note.ID + note.Title + note.Note))
                notes.Add(note);
        }
        Log.Info($"[NotebookSheetReader] Parsed notes count: {notes.Count}");
        return notes;
    }

    static int Column(string?[] names, string column) =>
        Array.FindIndex(
            names,
            name =>
                string.Equals(
                    name?.Trim('\uFEFF', '\r', ' ', '\t'),
                    column,
                    StringComparison.OrdinalIgnoreCase
                )
        );

    static string Value(string?[] row, string?[] names, string column) =>
        Column(names, column) is >= 0 and var at ? row[at]?.Replace("\r", "") ?? "" : "";

    static bool IsTypeDefinitionRow(string?[] row) =>
        row.Count(cell => typeNames.Contains(cell?.Trim().ToLowerInvariant())) >= 2;
}
