using System.Runtime.InteropServices;

namespace Duskline.Desktop;

/// <summary>A notice above the clock, with the program's icon. It goes with the program.</summary>
static unsafe partial class WindowsNotice
{
    const uint Add = 0,
        Delete = 2;
    const uint HasIcon = 0x02,
        HasTip = 0x04,
        HasNotice = 0x10;
    const uint LargeOwnIcon = 0x24;

    /// <summary>A window that is never seen.</summary>
    const nint Nowhere = -3;

    static readonly TimeSpan timeToRead = TimeSpan.FromSeconds(12);

    public static bool Show(string title, string text)
    {
        var data = new IconData
        {
            Size = (uint)sizeof(IconData),
            Window = CreateWindow(0, "STATIC", "", 0, 0, 0, 0, 0, Nowhere, 0, 0, 0),
            Flags = HasIcon | HasTip | HasNotice,
            Icon = ExtractIcon(0, Environment.ProcessPath!, 0),
            NoticeFlags = LargeOwnIcon,
        };
        Write(App.ProductName, new(data.Tip, 128));
        Write(text, new(data.Notice, 256));
        Write(title, new(data.Title, 64));
        if (!NotifyIcon(Add, &data))
            return false;
        Thread.Sleep(timeToRead);
        NotifyIcon(Delete, &data);
        return true;
    }

    /// <summary>Cut where there is no more room; the last letter is the end mark.</summary>
    static void Write(string text, Span<char> room) =>
        text.AsSpan(0, Math.Min(text.Length, room.Length - 1)).CopyTo(room);

    [StructLayout(LayoutKind.Sequential)]
    struct IconData
    {
        public uint Size;
        public nint Window;
        public uint Number,
            Flags,
            Message;
        public nint Icon;
        public fixed char Tip[128];
        public uint State,
            StateMask;
        public fixed char Notice[256];
        public uint Version;
        public fixed char Title[64];
        public uint NoticeFlags;
        public Guid Item;
        public nint NoticeIcon;
    }

    [LibraryImport("shell32", EntryPoint = "Shell_NotifyIconW")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool NotifyIcon(uint what, IconData* data);

    [LibraryImport("shell32", EntryPoint = "ExtractIconW", StringMarshalling = StringMarshalling.Utf16)]
    private static partial nint ExtractIcon(nint instance, string file, uint number);

    [LibraryImport("user32", EntryPoint = "CreateWindowExW", StringMarshalling = StringMarshalling.Utf16)]
    private static partial nint CreateWindow(
        uint moreStyle,
        string kind,
        string name,
        uint style,
        int x,
        int y,
        int width,
        int height,
        nint parent,
        nint menu,
        nint instance,
        nint extra
    );
}
