using System.Numerics;
using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests.Levels;

/// <summary>
/// Fights for a while, loses interest, goes home, presses whatever there is, often with both hands at once, and is closed
/// or killed in the midst of it. There must always be a way home and into the fight again, and what he sees must be so.
/// </summary>
/// <param name="game">The game.</param>
/// <param name="seed">Two players with one seed do the same.</param>
/// <param name="begin">Starts the game, now and each time that it was closed.</param>
sealed class RestlessPlayer(TestHost game, int seed, Action begin)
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
        "Yes",
        "Ok",
    ];

    static readonly string[] waysHome = ["Home", "No", "Take", "Touch", "Open", "Continue", "Close", "Pause", "Yes", "Ok"];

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

    static readonly Key[] allKeys = Enum.GetValues<Key>();

    static readonly (int Width, int Height)[] windows =
    [
        (1920, 1080),
        (1280, 720),
        (800, 600),
        (1080, 1920),
        (2560, 1080),
    ];

    readonly Random random = new(seed);
    readonly ScriptedPlayer[] fighters = [new(game), new(game) { UsesMouse = true }];
    readonly Dictionary<string, int> pressed = [];
    double before;

    /// <summary>What he had when the disk took it last.</summary>
    Dictionary<string, int> kept = [];

    /// <summary>What he did, for whoever wants to do it again.</summary>
    public List<string> Steps { get; } = [];
    public double Seconds => before + World.Clock.UnscaledNow;
    public int Fights { get; private set; }
    public int Restarts { get; private set; }

    /// <summary>He can load older progress, and has less then.</summary>
    public bool HasCopies { get; init; }

    static GameManager Level => GameManager.Instance!;
    static KVR_GameScreenManager Screens => KVR_GameScreenManager.Instance!;
    static InputSystem Input => World.Current.System<InputSystem>();

    [LiveOrNull]
    static KVR_Inventory? Pack =>
        KVR_InventoryInstance.Instance.OrNull()?.DefaultInventory is { Ready: true } pack ? pack : null;

    static bool IsHome => Level.Stage is Stage.Home && !Screens.IsBetweenScreens;

    static bool IsFighting =>
        Level.IsLevelStarted
        && !Level.IsLevelFailed
        && !World.Clock.IsHeld
        && !Screens.currentFailScreen.Alive()
        && !Screens.isLoadingScreenActive;

    public void Play()
    {
        if (random.Next(2) == 0)
        {
            Go("home", waysHome, static () => IsHome);
            Fidget(random.Next(10, 60));
        }
        Go("on", waysOn, static () => IsFighting);
        Fights++;
        double tired = Seconds + random.Next(3, 60);
        var fighter = fighters[random.Next(fighters.Length)];
        // Where a chest costs a video he thinks about it.
        fighter.Until(
            () => Seconds > tired || !IsFighting || KVR_Ads.OffersVideos && Level.activeChestMenu.Alive(),
            240
        );
        fighter.Rest();
        Fidget(random.Next(1, 25));
    }

    /// <summary>From wherever he is.</summary>
    void Go(string where, string[] ways, Func<bool> isThere)
    {
        double end = Seconds + 120;
        while (!isThere())
        {
            if (Seconds > end)
                throw new TimeoutException($"No way {where}. {Describe()}");
            if (App.IsQuitting)
                Restart();
            var open = Open();
            var there = Array.FindAll(ways, name => open.Exists(button => button.Object.Name == name));
            // A page of the backpack is a "Close" away; a chest takes several taps. Two ways could lead in a circle.
            if (there.Length > 0)
            {
                var way = there[random.Next(4) == 0 ? random.Next(there.Length) : 0];
                Press(open.First(button => button.Object.Name == way));
            }
            else if (random.Next(8) == 0)
                Type(Key.Escape);
            game.Frames(random.Next(10, 40));
        }
    }

    void Fidget(int times)
    {
        for (; times > 0; times--)
        {
            Fidget();
            game.Frames(random.Next(1, 40));
            if (App.IsQuitting)
                Restart();
            if (random.Next(8) == 0)
                Look();
        }
    }

    void Fidget()
    {
        switch (random.Next(54))
        {
            case < 18 when Open() is { Count: > 0 } open:
                Press(Choose(open));
                break;
            case < 28 when Open() is { Count: > 0 } open:
                Hurry(open);
                break;
            case < 34:
                Type(keys[random.Next(keys.Length)]);
                break;
            case 34 when Pack is { } pack:
                Steps.Add("is rich");
                foreach (var item in (string[])["Money", "Soldier Tag"])
                    pack.AddItem(item, random.Next(1, 900));
                break;
            case 35:
                Steps.Add("looks away");
                App.SetFocus(false);
                game.Frames(random.Next(1, 200));
                App.SetFocus(true);
                break;
            case 36:
                var language = Words.Languages[random.Next(Words.Languages.Count)];
                Steps.Add($"reads {language}");
                Words.Set(language);
                break;
            case 37:
                var (width, height) = windows[random.Next(windows.Length)];
                Steps.Add($"{width}x{height}");
                Screen.SetPixels(width, height);
                break;
            case 38:
                int hours = random.Next(-20, 60); // who sets his clock back plays on, too
                Steps.Add($"sleeps {hours} h");
                game.Pass(TimeSpan.FromHours(hours));
                break;
            case 39 when random.Next(3) == 0:
                Restart();
                break;
            case 40 when IsHome:
                IsKilled();
                break;
            case < 46:
                Drag();
                break;
            case 46:
                Type(allKeys[random.Next(allKeys.Length)]);
                break;
            case 47:
                Steps.Add("turns the wheel");
                Input.Wheel(random.Next(-9, 10));
                break;
            case 48:
                Steps.Add("waits for the machine");
                game.Stall(random.Next(4) == 0 ? 900 : random.Next(1, 100) / 10f); // the first one was asleep
                break;
            case 49:
                int zone = random.Next(-11, 14);
                Steps.Add($"travels to UTC {zone}");
                game.Zone = TimeZoneInfo.CreateCustomTimeZone("There", TimeSpan.FromHours(zone), "There", "There");
                break;
            case 50:
                int days = random.Next(-400, 400);
                Steps.Add($"sets his clock by {days} days");
                game.Day(days);
                break;
            case > 50 when Pack is { } pack && (game.Disk.Room is not Room.Free || random.Next(4) == 0):
                ChangeDisk(pack);
                break;
        }
    }

    /// <summary>Rather what he hasn't tried so often; the fight comes soon enough.</summary>
    Button Choose(List<Button> open)
    {
        double at = random.NextDouble() * open.Sum(Charm);
        return open.First(button => (at -= Charm(button)) <= 0 || button == open[^1]);

        double Charm(Button button) =>
            (button.Object.Name == "Play" ? 0.1 : 1) / (1 + pressed.GetValueOrDefault(NameOf(button)));
    }

    void Press(Button button)
    {
        if (!button.Alive())
            return;
        Note(button);
        game.TapOn(button);
    }

    /// <summary>Both hands and a key, faster than any window comes.</summary>
    void Hurry(List<Button> open)
    {
        for (int i = random.Next(1, 4); i > 0; i--)
        {
            open.RemoveAll(button => !button.Alive());
            if (open.Count == 0)
                return;
            var (one, other) = (Choose(open), Choose(open));
            var (place, second) = (PlaceOf(one), PlaceOf(other));
            var key = keys[random.Next(keys.Length)];
            Steps.Add("at once:");
            Note(one);
            var finger = game.Press(place.X, place.Y);
            if (random.Next(3) == 0)
            {
                Steps.Add($"{key}");
                Input.KeyDown(key);
            }
            else
            {
                if (other.Alive())
                    Note(other);
                game.Press(second.X, second.Y).Lift();
            }
            finger.Lift();
            Input.KeyUp(key);
        }
    }

    /// <summary>Over lists, sliders, the street: and now and then something else comes before he lets go.</summary>
    void Drag()
    {
        Steps.Add("drags");
        var finger = game.Press(random.Next((int)Screen.Width), random.Next((int)Screen.Height));
        for (int i = random.Next(1, 20); i > 0; i--)
            finger.Drag(random.Next(-50, 51) / 1000f, random.Next(-50, 51) / 1000f);
        if (random.Next(3) == 0 && Open() is { Count: > 0 } open)
            Press(Choose(open));
        else if (random.Next(3) == 0)
            Type(keys[random.Next(keys.Length)]);
        finger.Lift();
    }

    static Vector3 PlaceOf(Button button) => button.Get<Rect>()!.Centre;

    void Type(Key key)
    {
        Steps.Add($"{key}");
        Input.KeyDown(key);
        game.Frames(2);
        Input.KeyUp(key);
    }

    /// <summary>What has just changed may take its time, but not for ever.</summary>
    void Look()
    {
        Steps.Add("looks");
        game.Run(5);
        if (WhatHeSees.Faults() is not { Count: > 0 } first)
            return;
        game.Run(5);
        if (WhatHeSees.Faults().Intersect(first).ToList() is { Count: > 0 } faults)
            Assert.Fail(string.Join('\n', faults));
    }

    void Restart(MemoryStore? killed = null)
    {
        Steps.Add(killed is null ? "starts anew" : "is killed");
        before = Seconds;
        Restarts++;
        game.Restart(killed);
        begin();
        game.Until(() => GameManager.Instance.Alive() && KVR_GameScreenManager.Instance.Alive(), 30);
        if (game.Disk.Room is not Room.Free)
            HasAtLeast(kept);
    }

    void HasAtLeast(Dictionary<string, int> amounts)
    {
        game.Until(() => IsHome && Pack is not null, 60);
        foreach (var (item, quantity) in HasCopies ? [] : amounts)
            if (item != EquipmentManager.Bullets && Pack!.GetQuantity(item) < quantity) // those go into magazines
                Assert.Fail($"Started anew, he has {Pack.GetQuantity(item)} {item} in place of {quantity}");
    }

    /// <summary>It takes nothing more for a while. He plays on, and all of it is kept once there is room again.</summary>
    void ChangeDisk(KVR_Inventory pack)
    {
        var disk = game.Disk;
        bool hasRoom = disk.Room is Room.Free;
        disk.Room = Room.Free;
        Assert.True(PlayerPrefsKVR.Save() && Prefs.Save());
        kept = Amounts(pack);
        if (hasRoom)
            disk.Room = random.Next(2) == 0 ? Room.Full : Room.ReadOnly;
        Steps.Add($"disk {disk.Room}");
        if (hasRoom || random.Next(2) == 0)
            return;
        Restart(disk.Fork());
        HasAtLeast(kept);
    }

    static Dictionary<string, int> Amounts(KVR_Inventory pack) =>
        pack.Items.ToDictionary(one => one.Key, one => one.Value.quantity);

    /// <summary>Between any two writes of what he presses. At the next start he has no less than at some moment of it.</summary>
    void IsKilled()
    {
        game.Run(3);
        if (Open() is not { Count: > 0 } open || !IsHome)
            return;
        var ends = new List<MemoryStore>();
        var least = Amounts(Pack!);
        JsonStore.Settled += Keep;
        Press(Choose(open));
        game.Frames(random.Next(1, 150));
        JsonStore.Settled -= Keep;
        Keep();
        if (App.IsQuitting)
            return;
        Restart(ends[random.Next(ends.Count)]);
        if (game.Disk.Room is Room.Free)
            HasAtLeast(least);

        void Keep()
        {
            PlayerPrefsKVR.Save();
            ends.Add(game.Disk.Fork());
            foreach (var item in least.Keys)
                least[item] = Math.Min(least[item], Pack?.GetQuantity(item) ?? 0);
        }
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
        $"Stage {Level.Stage}, failed {Level.IsLevelFailed}, held {World.Clock.IsHeld}, "
        + $"start {Screens.currentStartScreen.Alive()}, loading {Screens.isLoadingScreenActive}, "
        + $"menu {Screens.currentMainMenu.OrNull()?.Object.Active}, defeat {Screens.currentFailScreen.Alive()}, windows "
        + string.Join(
            ", ",
            KVR_UIManager
                .Instance!.defaultPopupParent!.Children.Where(one => one.Active)
                .Select(one => one.Name)
        )
        + "; he could press "
        + string.Join(", ", Open().Select(NameOf));

    void Note(Button button)
    {
        var name = NameOf(button);
        Steps.Add(name);
        pressed[name] = pressed.GetValueOrDefault(name) + 1;
    }

    static string NameOf(Button button) => $"{button.Object.Parent.OrNull()?.Name}/{button.Object.Name}";
}
