using System.Numerics;
using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests.Levels;

/// <summary>
/// Fights for a while, loses interest, presses whatever there is, leaves and comes back. After each of his moods there
/// must be a way into the fight again.
/// </summary>
sealed class RestlessPlayer(TestHost game, int seed)
{
    /// <summary>What leads on in any window, the most harmless first.</summary>
    static readonly string[] waysOn =
    [
        "Resume",
        "No",
        "Take",
        "Touch",
        "Open",
        "Continue",
        "Close",
        "Revive",
        "Retry",
        "Play",
        "Battle",
    ];

    static readonly Key[] keys =
    [
        Key.Escape,
        Key.B,
        Key.R,
        Key.G,
        Key.H,
        Key.J,
        Key.Enter,
        Key.Space,
        Key.Tab,
        Key.Up,
        Key.Down,
        Key.Left,
        Key.Right,
        Key.Digit1,
        Key.Digit2,
        Key.Digit3,
        Key.Digit4,
        Key.Digit5,
    ];

    static readonly (int Width, int Height)[] windows =
    [
        (1920, 1080),
        (1280, 720),
        (800, 600),
        (1080, 1920),
        (2560, 1080),
    ];

    readonly Random random = new(seed);
    readonly ScriptedPlayer fighter = new(game);
    double before;

    /// <summary>What he did, for whoever wants to do it again.</summary>
    public List<string> Steps { get; } = [];
    public double Seconds => before + World.Clock.UnscaledNow;
    public int Fights { get; private set; }
    public int Restarts { get; private set; }

    static GameManager Level => GameManager.Instance!;
    static KVR_GameScreenManager Screens => KVR_GameScreenManager.Instance!;

    static bool IsFighting =>
        Level.IsLevelStarted
        && !Level.IsLevelFailed
        && !World.Clock.IsHeld
        && !Screens.currentFailScreen.Alive()
        && !Screens.isLoadingScreenActive;

    public void Play()
    {
        GoOn();
        Fights++;
        double tired = Seconds + random.Next(3, 60);
        fighter.Until(() => Seconds > tired || !IsFighting, 240);
        fighter.Rest();
        for (int i = random.Next(1, 25); i > 0; i--)
            Fidget();
    }

    /// <summary>Back into the fight, from wherever he is.</summary>
    void GoOn()
    {
        double end = Seconds + 120;
        while (!IsFighting)
        {
            if (Seconds > end)
                throw new TimeoutException($"No way on. {Describe()}");
            var open = Open();
            // A page of the backpack is a "Close" away; a chest takes several taps.
            if (Array.Find(waysOn, name => open.Exists(button => button.Object.Name == name)) is { } way)
                Press(open.First(button => button.Object.Name == way));
            else if (random.Next(8) == 0)
                Type(Key.Escape);
            game.Frames(random.Next(10, 40));
        }
    }

    void Fidget()
    {
        switch (random.Next(40))
        {
            case < 26 when Open() is { Count: > 0 } open:
                Press(open[random.Next(open.Count)]);
                if (random.Next(6) == 0)
                    Press(open[random.Next(open.Count)]); // in the same moment
                break;
            case < 32:
                Type(keys[random.Next(keys.Length)]);
                break;
            case 32 when KVR_InventoryInstance.Instance.OrNull()?.DefaultInventory is { Ready: true } pack:
                Steps.Add("is rich");
                foreach (var item in (string[])["Money", "Soldier Tag", "Weapon Upgrade"])
                    pack.AddItem(item, random.Next(1, 900));
                break;
            case 33:
                Steps.Add("looks away");
                App.SetFocus(false);
                game.Frames(random.Next(1, 200));
                App.SetFocus(true);
                break;
            case 34:
                var language = Words.Languages[random.Next(Words.Languages.Count)];
                Steps.Add($"reads {language}");
                Words.Set(language);
                break;
            case 35:
                var (width, height) = windows[random.Next(windows.Length)];
                Steps.Add($"{width}x{height}");
                Screen.SetPixels(width, height);
                break;
            case 36:
                Steps.Add("sleeps");
                game.Pass(TimeSpan.FromHours(random.Next(1, 60)));
                break;
            case 37 when random.Next(3) == 0:
                Restart();
                break;
        }
        game.Frames(random.Next(1, 40));
        if (App.IsQuitting)
            Restart();
    }

    void Restart()
    {
        Steps.Add("starts anew");
        before = Seconds;
        Restarts++;
        game.Restart();
        game.Load("Main");
        game.Until(() => GameManager.Instance.Alive() && KVR_GameScreenManager.Instance.Alive(), 30);
    }

    void Press(Button button)
    {
        if (!button.Alive())
            return;
        Steps.Add(Names([button]));
        game.TapOn(button);
    }

    void Type(Key key)
    {
        Steps.Add($"{key}");
        var input = game.World.System<InputSystem>();
        input.KeyDown(key);
        game.Frames(2);
        input.KeyUp(key);
    }

    /// <summary>All buttons that a tap would reach.</summary>
    List<Button> Open()
    {
        var all = new List<Button>();
        World.FindAll(all);
        var canvas = game.World.System<CanvasSystem>();
        all.RemoveAll(button => !button.IsActiveAndEnabled || !button.Interactable || !canvas.IsOpen(button.Object));
        return all;
    }

    string Describe() =>
        $"Level begun {Level.IsLevelStarted}, failed {Level.IsLevelFailed}, held {World.Clock.IsHeld}, "
        + $"start {Screens.currentStartScreen.Alive()}, loading {Screens.isLoadingScreenActive}, "
        + $"menu {Screens.currentMainMenu.OrNull()?.Object.Active}, defeat {Screens.currentFailScreen.Alive()}, windows "
        + string.Join(
            ", ",
            KVR_UIManager
                .Instance!.defaultPopupParent!.Children.Where(one => one.Active)
                .Select(one => one.Name)
        )
        + "; he could press "
        + Names(Open());

    static string Names(List<Button> buttons) =>
        string.Join(
            ", ",
            buttons.Select(button => $"{button.Object.Parent.OrNull()?.Name}/{button.Object.Name}")
        );
}
