using System.Runtime.InteropServices;

namespace Duskline.Desktop;

/// <summary>
/// Finds presses that ended or followed another within one frame: a tap on a touch pad, or any click in a slow moment.
/// The window library only compares the button with the frame before, and so never sees them.
/// </summary>
sealed unsafe partial class QuickClicks : IDisposable
{
    const int LeftButton = 1,
        RightKey = 2,
        SwappedButtons = 23;
    const int OtherEvent = 35,
        RawPress = 15;
    const int AllPointers = 1;

    /// <summary>A line of our own to the screen: the window's own events are the library's.</summary>
    readonly nint screen;

    /// <summary>Presses that the library has not told of. Below zero: it has told of one that has not come here yet.</summary>
    int untold;

    /// <summary>A press has come that the library may have missed; the next frame will tell.</summary>
    public bool Waits => untold > 0;

    public QuickClicks()
    {
        if (!OperatingSystem.IsLinux())
            return;
        try
        {
            screen = XOpenDisplay(0);
            (int major, int minor) = (2, 2);
            if (screen == 0 || XIQueryVersion(screen, ref major, ref minor) != 0)
                return;
            byte* wanted = stackalloc byte[4];
            wanted[RawPress / 8] = 1 << RawPress % 8;
            var mask = new EventMask { Device = AllPointers, Length = 4, Bits = wanted };
            XISelectEvents(screen, XDefaultRootWindow(screen), &mask, 1);
            XFlush(screen);
        }
        catch (DllNotFoundException)
        {
            // Then quick clicks stay unseen, as they do on systems that this class doesn't know.
        }
    }

    /// <summary>How many presses of the last frame the library has missed. Call it once a frame.</summary>
    /// <param name="seen">It saw a press in this frame.</param>
    public int Missed(bool seen)
    {
        int came = Came();
        if (untold < 0)
            (came, untold) = (Math.Max(0, came - 1), 0);
        // The library may simply not have looked yet, so it gets one more frame.
        int left = untold - (seen ? 1 : 0);
        untold = came + Math.Min(0, left);
        return Math.Max(0, left);
    }

    int Came()
    {
        if (OperatingSystem.IsWindows())
            // It knows the mouse, not the hand: who has swapped the buttons would fire with the wrong one, too.
            return GetAsyncKeyState(GetSystemMetrics(SwappedButtons) != 0 ? RightKey : LeftButton) & 1;
        int came = 0;
        if (screen == 0)
            return 0;
        Event* e = stackalloc Event[1];
        while (XPending(screen) > 0)
        {
            XNextEvent(screen, e);
            if (e->Type != OtherEvent || XGetEventData(screen, e) == 0)
                continue;
            if (e->Kind == RawPress && e->Press->Button == LeftButton)
                came++;
            XFreeEventData(screen, e);
        }
        return came;
    }

    public void Dispose()
    {
        if (screen != 0)
            XCloseDisplay(screen);
    }

    struct EventMask
    {
        public int Device,
            Length;
        public byte* Bits;
    }

    [StructLayout(LayoutKind.Explicit, Size = 192)]
    struct Event
    {
        [FieldOffset(0)]
        public int Type;

        [FieldOffset(36)]
        public int Kind;

        [FieldOffset(48)]
        public RawEvent* Press;
    }

    [StructLayout(LayoutKind.Explicit)]
    struct RawEvent
    {
        [FieldOffset(56)]
        public int Button;
    }

    const string X11 = "libX11.so.6",
        XInput = "libXi.so.6";

    [LibraryImport(X11)]
    private static partial nint XOpenDisplay(nint name);

    [LibraryImport(X11)]
    private static partial nint XDefaultRootWindow(nint screen);

    [LibraryImport(X11)]
    private static partial int XFlush(nint screen);

    [LibraryImport(X11)]
    private static partial int XPending(nint screen);

    [LibraryImport(X11)]
    private static partial int XNextEvent(nint screen, Event* e);

    [LibraryImport(X11)]
    private static partial int XGetEventData(nint screen, Event* e);

    [LibraryImport(X11)]
    private static partial void XFreeEventData(nint screen, Event* e);

    [LibraryImport(X11)]
    private static partial int XCloseDisplay(nint screen);

    [LibraryImport(XInput)]
    private static partial int XIQueryVersion(nint screen, ref int major, ref int minor);

    [LibraryImport(XInput)]
    private static partial int XISelectEvents(nint screen, nint window, EventMask* masks, int count);

    [LibraryImport("user32.dll")]
    private static partial short GetAsyncKeyState(int key);

    [LibraryImport("user32.dll")]
    private static partial int GetSystemMetrics(int which);
}
