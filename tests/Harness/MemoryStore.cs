using System.Collections.Concurrent;

namespace Duskline.Engine;

/// <summary>What a disk still takes.</summary>
public enum Room
{
    Free,

    /// <summary>Nothing new.</summary>
    Full,

    /// <summary>Nothing new, and nothing can be deleted either.</summary>
    ReadOnly,
}

/// <summary>Files that are gone with the process.</summary>
public sealed class MemoryStore : IFileStore
{
    readonly ConcurrentDictionary<string, byte[]> files;
    volatile Room room;

    public MemoryStore() => files = new();

    MemoryStore(MemoryStore other) => (files, room) = (new(other.files), other.room);

    public Room Room
    {
        get => room;
        set => room = value;
    }

    /// <summary>All files as they are now, for a game that goes on from here more than once.</summary>
    public MemoryStore Fork() => new(this);

    public string Folder => "";

    public bool Exists(string name) => files.ContainsKey(name);

    public byte[]? Read(string name) => files.TryGetValue(name, out var bytes) ? [.. bytes] : null;

    public void Write(string name, byte[] bytes)
    {
        if (room != Room.Free)
            throw new IOException($"The disk is {room}");
        files[name] = [.. bytes];
    }

    public void Move(string name, string newName)
    {
        MustBeWritable();
        if (!files.TryRemove(name, out var bytes))
            throw new FileNotFoundException(name);
        files[newName] = bytes;
    }

    public void Delete(string name)
    {
        if (Exists(name))
            MustBeWritable();
        files.TryRemove(name, out _);
    }

    void MustBeWritable()
    {
        if (room == Room.ReadOnly)
            throw new IOException("The disk is ReadOnly");
    }
}
