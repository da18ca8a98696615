namespace Duskline.Engine;

/// <summary>The running program.</summary>
public static class App
{
    static readonly List<Pausing> pauses = [];
    static int frameRate;

    /// <summary>False while tools look at content without a game: then destroying acts at once.</summary>
    public static bool IsPlaying { get; set; } = true;

    /// <summary>A build for those who make the game.</summary>
    public static bool IsDevelopment { get; set; }

    public static bool InTool { get; set; }
    public static string Version { get; set; } = typeof(App).Assembly.GetName().Version?.ToString(3) ?? "";
    public static int BuildNumber { get; set; }
    public static string ProductName { get; set; } = "Duskline";
    public static string CompanyName { get; set; } = "Duskline";

    /// <summary>Tells this program from all others, on every system and in every language.</summary>
    public static string Identifier { get; set; } = "game.duskline";

    /// <summary>
    /// Frames a second; 0 = as many as the display shows. Never above <see cref="MostFrameRate"/>.
    /// </summary>
    public static int TargetFrameRate
    {
        get => frameRate;
        set => frameRate = Math.Clamp(value, 0, MostFrameRate);
    }

    /// <summary>
    /// Some work gets a share of each frame; at higher rates the shares would be too small.
    /// </summary>
    public const int MostFrameRate = 240;

    /// <summary>Seconds until an idle screen may go dark; −1 = never.</summary>
    public static int SleepTimeout { get; set; } = -1;

    public static bool MultiTouch { get; set; } = true;

    /// <summary>The window covers the whole display. The player switches it; the window follows.</summary>
    public static bool FullScreen
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            FullScreenChanged.Raise(value);
        }
    }

    public static SceneEvent<bool> FullScreenChanged { get; } = new();

    /// <summary>The window has the player's attention.</summary>
    public static bool HasFocus { get; private set; } = true;

    /// <summary>Minimised or covered; see <see cref="Pause"/>.</summary>
    public static bool IsPaused => pauses.Count > 0;

    /// <summary>The program ends after this frame.</summary>
    public static bool IsQuitting { get; private set; }

    /// <summary>Any thread.</summary>
    public static void Quit() => IsQuitting = true;

    /// <summary>Called by the window. Losing focus alone is no pause.</summary>
    public static void SetFocus(bool focused)
    {
        if (HasFocus == focused)
            return;
        HasFocus = focused;
        World.Current.Tell(Callbacks.OnFocus);
    }

    /// <summary>
    /// For as long as the game cannot be seen (minimised, a full-screen advert): components hear of it and
    /// the clock stands, until the result is disposed.
    /// </summary>
    public static IDisposable Pause(string why)
    {
        var pause = new Pausing(World.Clock.Hold(why));
        pauses.Add(pause);
        if (pauses.Count == 1)
            World.Current.Tell(Callbacks.OnPause);
        return pause;
    }

    [OnReset]
    static void Reset()
    {
        pauses.Clear();
        FullScreenChanged.RemoveAll();
        HasFocus = true;
        IsQuitting = false;
        IsPlaying = true;
        frameRate = 0;
    }

    sealed class Pausing(IDisposable hold) : IDisposable
    {
        public void Dispose()
        {
            if (!pauses.Remove(this))
                return;
            hold.Dispose();
            if (pauses.Count == 0)
                World.Current.Tell(Callbacks.OnPause);
        }
    }
}
