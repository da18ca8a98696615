using System.Collections.Concurrent;

namespace Duskline.Framework.Tests;

/// <summary>Files in memory that can be locked or full, and that count.</summary>
sealed class WatchedStore : IFileStore
{
    readonly ConcurrentDictionary<string, byte[]> files = new();
    public volatile int FailingReads;
    public volatile string? Unreadable;
    public volatile int FailingWrites;
    public volatile int Writes;
    public Exception Refusal = new IOException("disk full");

    public ICollection<string> Names => files.Keys;
    public string Folder => "";

    public bool Exists(string name) => files.ContainsKey(name);

    public byte[]? Read(string name)
    {
        if (name == Unreadable || FailingReads > 0 && FailingReads-- > 0)
            throw new IOException("locked");
        return files.GetValueOrDefault(name);
    }

    public void Write(string name, byte[] bytes)
    {
        if (FailingWrites > 0 && FailingWrites-- > 0)
            throw Refusal;
        files[name] = bytes;
        if (name == JsonStore.JsonFileName)
            Writes++;
    }

    public void Move(string name, string newName)
    {
        files.TryRemove(name, out var bytes);
        files[newName] = bytes!;
    }

    public void Delete(string name) => files.TryRemove(name, out _);
}
