namespace Duskline.Framework;

/// <summary>Where the authors' spreadsheets are served. Only the import tools read it.</summary>
public sealed class KVR_SheetsConfig : KVR_Config
{
    /// <summary>
    /// Gives a sheet as comma-separated text; ends in the query key that takes the sheet's identifier.
    /// </summary>
    public string CsvExportAddress = "https://sheets.example/export?key=";

    /// <summary>Shows a sheet in the browser; the sheet's identifier follows.</summary>
    public string DocumentAddress = "https://sheets.example/d/";

    public static KVR_SheetsConfig Instance => Instance<KVR_SheetsConfig>() ?? new();
}
