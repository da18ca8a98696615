namespace Duskline.Framework;

/// <summary>"import": fills an asset from its spreadsheet and writes its content text anew.</summary>
public static class ImportCommand
{
    const string Help = """
        import ASSET [SOURCE]
          ASSET    the asset's name below content/, for example ItemDataBase/gun_levels
          SOURCE   a CSV file or address to read instead of the asset's own sheet
        """;

    /// <summary>Returns the program's exit code.</summary>
    public static int Run(string[] args)
    {
        if (args.Length is not (1 or 2))
        {
            Console.Error.WriteLine(Help);
            return 2;
        }
        (App.InTool, App.IsPlaying) = (true, false);
        try
        {
            return Import(args[0], args.Length > 1 ? args[1] : null);
        }
        finally
        {
            (App.InTool, App.IsPlaying) = (false, true);
        }
    }

    static int Import(string key, string? source)
    {
        _ = new World();
        if (ContentFolder.Path is not { } folder || Assets.Load<Asset>(key) is not { } asset)
            return Fail($"There is no asset '{key}'.");
        if (asset.GetType().GetMethod("Sync", []) is not { } sync)
            return Fail($"{asset} has no spreadsheet.");
        // What play keeps to itself may be what is wrong with the table.
        foreach (var category in DebugKVR.config.Categories)
            category.SetEnabled(true);
        // Assets with several sheets read the first from there.
        var sheets = Types.Field(asset.GetType(), "SheetInfos")?.GetValue(asset) as System.Collections.IList;
        var reader = sheets is [{ } first, ..] ? first : asset;
        var sheet = Types.Field(reader.GetType(), "sheetId");
        var ownSheet = sheet?.GetValue(reader);
        if (source is not null)
            sheet?.SetValue(reader, source);
        ReadSheets.SetDirty(asset);
        try
        {
            sync.Invoke(asset, null);
        }
        catch (System.Reflection.TargetInvocationException e)
        {
            return Fail($"Nothing was changed. {e.InnerException!.Message}");
        }
        sheet?.SetValue(reader, ownSheet);
        var files = ContentEditor.Save(folder, ReadSheets.Changed);
        ReadSheets.Changed.Clear();
        if (files.Count == 0)
            return Fail("Nothing has changed.");
        foreach (var file in files)
            Console.WriteLine($"Wrote {file}");
        return 0;
    }

    static int Fail(string reason)
    {
        Console.Error.WriteLine(reason);
        return 1;
    }
}
