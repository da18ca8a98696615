using System.Collections.Concurrent;

namespace Duskline.Engine;

/// <summary>Files that are gone with the process.</summary>
public sealed class MemoryStore : IFileStore
{
    readonly ConcurrentDictionary<string, byte[]> files;

    public MemoryStore() => files = new();

    MemoryStore(MemoryStore other) => files = new(other.files);

    /// <summary>All files as they are now, for a game that goes on from here more than once.</summary>
    public MemoryStore Fork() => new(this);

    public string Folder => "";

    public bool Exists(string name) => files.ContainsKey(name);

    public byte[]? Read(string name) => files.TryGetValue(name, out var bytes) ? [.. bytes] : null;

    public void Write(string name, byte[] bytes) => files[name] = [.. bytes];

    public void Move(string name, string newName)
    {
        if (!files.TryRemove(name, out var bytes))
            throw new FileNotFoundException(name);
        files[newName] = bytes;
    }

    public void Delete(string name) => files.TryRemove(name, out _);
}
