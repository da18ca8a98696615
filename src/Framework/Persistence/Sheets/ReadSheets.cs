namespace Duskline.Framework;

/// <summary>
/// Fills tables of the content from spreadsheets: the first row names the fields, the second is for the
/// authors, and the first empty row ends the data. For authors' tools only: it waits for the download.
/// </summary>
public static class ReadSheets
{
    const int FirstDataRow = 2;

    /// <summary>Assets that an import has changed and that have to be written back.</summary>
    internal static readonly List<Asset> Changed = [];

    /// <summary>
    /// Every row as a new T. The call-back is left out when there is no row or the download failed: the old
    /// rows stay.
    /// </summary>
    /// <param name="sheetId">A sheet's identifier, a whole address, or a file.</param>
    public static void FillData<T>(string sheetId, string gridId, Action<List<T>> onFilled)
        where T : new() =>
        GetTable(sheetId, gridId, table =>
        {
            var rows = RowsOf<T>(table);
            if (rows.Count == 0)
                Log.Error("The sheet holds no rows; nothing was changed.");
            else
                onFilled(rows);
        });

    public static void GetTable(string sheetId, string gridId, Action<List<string?[]>> onRead) =>
        LoadWebClient(AddressOf(sheetId, gridId), text =>
        {
            if (text.TrimStart().StartsWith('<'))
                Log.Error("The answer is a web page, no table. Is the sheet open to everybody?");
            else
                onRead(Csv.Read(text));
        });

    /// <summary>The text at an address or in a file. On a failure the call-back is left out.</summary>
    public static void LoadWebClient(string url, Action<string> onLoaded)
    {
        string text;
        try
        {
            text = url.Contains("://") ? Download(url) : File.ReadAllText(url);
        }
        catch (Exception e) when (e is HttpRequestException or IOException or TaskCanceledException)
        {
            Log.Error($"Cannot read {url}: {e.Message}");
            return;
        }
        onLoaded(text);
    }

    static string Download(string url)
    {
        using var client = new HttpClient { Timeout = TimeSpan.FromSeconds(30) };
        // On a worker: the main thread, which waits, would have to take the answer.
        return Task.Run(() => client.GetStringAsync(url)).GetAwaiter().GetResult();
    }

    public static void OpenUrl(string sheetId, string gridId) =>
        Device.OpenLink($"{KVR_SheetsConfig.Instance.DocumentAddress}{sheetId}/edit#gid={gridId}");

    /// <summary>The import command writes this asset back to its text.</summary>
    public static void SetDirty(Asset asset)
    {
        if (!Changed.Contains(asset))
            Changed.Add(asset);
    }

    static string AddressOf(string sheetId, string gridId) =>
        sheetId.Contains("://") || IsFile(sheetId)
            ? sheetId
            : $"{KVR_SheetsConfig.Instance.CsvExportAddress}{sheetId}"
                + $"&usp=sharing&output=csv&id=KEY&gid={gridId}";

    /// <summary>A mistyped name is still one: nobody on the net is to hear of it.</summary>
    static bool IsFile(string sheetId) =>
        sheetId.AsSpan().ContainsAny('/', '\\')
        || sheetId.EndsWith(".csv", StringComparison.OrdinalIgnoreCase)
        || File.Exists(sheetId);

    static List<T> RowsOf<T>(List<string?[]> table)
        where T : new()
    {
        var rows = new List<T>();
        for (int r = FirstDataRow; r < table.Count && !string.IsNullOrEmpty(table[r][0]); r++)
        {
            object row = new T();
            for (int c = 0; c < table[r].Length; c++)
                if (table[0][c] is { Length: > 0 } name && table[r][c] is { Length: > 0 } text)
                    Fill(row, name.Trim(), text, r);
            rows.Add((T)row);
        }
        return rows;
    }

    static void Fill(object row, string name, string text, int at)
    {
        if (Types.Field(row.GetType(), name) is not { } field)
            return;
        try
        {
            field.SetValue(row, SheetCells.To(field.FieldType, text));
        }
        catch (Exception e) when (e is FormatException or ArgumentException or OverflowException)
        {
            throw new FormatException($"Row {at + 1}, {name}: {e.Message}", e);
        }
    }
}
