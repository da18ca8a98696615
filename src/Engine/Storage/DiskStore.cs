namespace Duskline.Engine;

/// <summary>The player's data folder on disk.</summary>
public sealed class DiskStore : IFileStore
{
    readonly Lock writing = new();

    /// <param name="folder">If left out, the place that the system gives to programs for this user.</param>
    public DiskStore(string? folder = null)
    {
        IsPlayersOwn = folder is null;
        var data = Environment.GetFolderPath(
            Environment.SpecialFolder.LocalApplicationData,
            Environment.SpecialFolderOption.DoNotVerify
        );
        Folder = folder ?? Path.Combine(data, App.ProductName);
    }

    public string Folder { get; }
    internal bool IsPlayersOwn { get; }

    public bool Exists(string name) => File.Exists(PathOf(name));

    public byte[]? Read(string name)
    {
        try
        {
            return File.ReadAllBytes(PathOf(name));
        }
        catch (Exception missing) when (missing is FileNotFoundException or DirectoryNotFoundException)
        {
            return null;
        }
    }

    public void Write(string name, byte[] bytes)
    {
        var path = PathOf(name);
        // Always the same name: what a killed game leaves behind is overwritten by the next.
        var unfinished = path + ".tmp";
        lock (writing)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            try
            {
                using (var file = new FileStream(unfinished, ForWriting()))
                {
                    file.Write(bytes);
                    // Without this a power cut could leave the new name on an empty file.
                    file.Flush(flushToDisk: true);
                }
                File.Move(unfinished, path, overwrite: true);
            }
            catch
            {
                // Half a file would take the last room of a full disk.
                Remove(unfinished);
                throw;
            }
        }
    }

    static void Remove(string path)
    {
        try
        {
            File.Delete(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // What the caller reports is why the write failed.
        }
    }

    public void Move(string name, string newName)
    {
        var path = PathOf(newName);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.Move(PathOf(name), path, overwrite: true);
    }

    public void Delete(string name)
    {
        if (Exists(name))
            File.Delete(PathOf(name));
    }

    static FileStreamOptions ForWriting()
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        // What a player saves is nobody else's business.
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        return options;
    }

    string PathOf(string name) => Path.Combine(Folder, name);
}
