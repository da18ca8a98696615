/*
 * Enciphers each secret with the Windows data protection calls and keeps it in a file of its own.
 * Write and Read pass their bytes through Turn in opposite directions; Delete and Rename touch
 * only the file, so they also work on a secret that can't be deciphered. Failures of the disk are
 * not caught here: ProtectedKeys calls these methods under its lock and turns such exceptions into
 * its own answers.
 */
using System.Runtime.InteropServices;
using System.Text;

namespace Duskline.Engine;

/// <summary>Files that only this user's Windows account can decipher.</summary>
sealed partial class WindowsKeys : IKeyStore
{
    /// <summary>Never ask the player anything.</summary>
    const int NoPrompt = 1;

    public KeyAnswer Read(string name)
    {
        if (Files.ReadPatiently(FileOf(name)) is not { } hidden)
            return new(KeyState.Absent);
        // Nothing here can be locked: what this account can't decipher now, it never will.
        return Turn(hidden, protect: false) is { } text
            ? new(KeyState.Found, Encoding.UTF8.GetString(text))
            : new(KeyState.Foreign);
    }

    public bool Write(string name, string text)
    {
        // Leaves before the file is touched, so a refusal by the system keeps the earlier secret.
        if (Turn(Encoding.UTF8.GetBytes(text), protect: true) is not { } hidden)
            return false;
        Files.Write(FileOf(name), hidden);
        return true;
    }

    public bool Delete(string name)
    {
        Files.Delete(FileOf(name));
        return true;
    }

    public bool Rename(string name, string newName)
    {
        // A missing file still counts as success, as IKeyStore demands of a name without a key.
        if (Files.Exists(FileOf(name)))
            Files.Move(FileOf(name), FileOf(newName));
        return true;
    }

    /// <summary>
    /// The ending keeps this file apart from the plain "keys/name" and the mark "keys/name.stored"
    /// of ProtectedKeys.
    /// </summary>
    static string FileOf(string name) => $"keys/{name}.protected";

    static unsafe byte[]? Turn(byte[] bytes, bool protect)
    {
        // Pinned, because the system reads through a raw address and the collector must not move
        // the array meanwhile.
        fixed (byte* start = bytes)
        {
            var from = new Blob { Length = bytes.Length, Start = start };
            bool done = protect
                ? CryptProtectData(from, null, 0, 0, 0, NoPrompt, out var to)
                : CryptUnprotectData(from, 0, 0, 0, 0, NoPrompt, out to);
            if (!done)
                return null;
            try
            {
                // Copied into a managed array before the finally block frees the system's buffer.
                return new Span<byte>(to.Start, to.Length).ToArray();
            }
            finally
            {
                // The system allocates the result and leaves it to the caller to free; a failed
                // call has returned before this.
                LocalFree(to.Start);
            }
        }
    }

    /// <summary>
    /// Must match the native structure: a 32-bit length, then the pointer, which alignment puts at
    /// offset 8 in a 64-bit process.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    unsafe struct Blob
    {
        public int Length;
        public byte* Start;
    }

    [LibraryImport("crypt32", StringMarshalling = StringMarshalling.Utf16)]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool CryptProtectData(
        in Blob data,
        string? about,
        nint entropy,
        nint reserved,
        nint prompt,
        int flags,
        out Blob hidden
    );

    [LibraryImport("crypt32")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool CryptUnprotectData(
        in Blob hidden,
        nint about,
        nint entropy,
        nint reserved,
        nint prompt,
        int flags,
        out Blob data
    );

    [LibraryImport("kernel32")]
    private static unsafe partial nint LocalFree(void* memory);
}
