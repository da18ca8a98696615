using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests.Levels;

/// <summary>
/// Fights on while something comes between at moments of every kind, some frames after each began: while he runs, stabs,
/// kicks a door, while the last bullet flies. After it there must be a way to the next stop.
/// </summary>
sealed class InterruptedPlayer(TestHost game, int seed)
{
    enum Deed
    {
        OneDies,
        AllDie,
        Grenade,
        Falls,
        Starves,
        Loses,
        Backpack,
        Pause,
        Reload,
        Home,
        Waits,
        Stall,
        StartsAnew,
        LooksAway,
        OtherGun,
        OtherWindow,
        OtherWords,
        EarlyPlay,
    }

    static readonly Deed[] deeds = Enum.GetValues<Deed>();

    static readonly string[] waysUp = ["Revive", "Retry", "Home"];
    readonly Random random = new(seed);
    readonly ScriptedPlayer fighter = new(game);

    double before;
    public double Seconds => before + World.Clock.UnscaledNow;

    /// <summary>What happened, for whoever wants to see it again.</summary>
    public List<string> Steps { get; } = [];

    static GameManager Level => GameManager.Instance!;
    static PlayerManager Soldier => Level._playerManager!;

    [LiveOrNull]
    static PlayerTrigger? Stop => Soldier.CurrentPlayerTrigger.OrNull();
    static bool IsFallen => KVR_GameScreenManager.Instance!.currentFailScreen.Alive();

    static string Place => $"{Stop}, {Soldier._playerTriggerIndex}";

    static string Moment =>
        $"{Place}, gone {Stop?.IsPlayerExit}, there {Soldier.isInTrigger}, out {Soldier.IsZoomedIn}, "
        + $"left {Stop?.DeadList.Count}, stabs {Soldier.KnifeSelectedIndex}, slow {Soldier.IsSlowMotionActive}, "
        + $"last bullet {Soldier.isLastBulletFired} {Soldier.LastBulletMoving}, chest {Level.activeChestMenu.Alive()}";

    public void Begin() => fighter.PressPlay();

    public void Play()
    {
        GetUp();
        var before = Moment;
        fighter.Until(() => Moment != before || IsFallen, 200);
        game.Frames(random.Next(1, 12) * random.Next(1, 12));
        if (Level.Stage is Stage.Fighting)
            Interrupt();
        GetUp();
        if (random.Next(4) > 0)
            return;
        before = Place;
        fighter.Until(() => Place != before || IsFallen, 200);
    }

    void Interrupt()
    {
        var deed = deeds[random.Next(deeds.Length)];
        Steps.Add($"{deed} at {Moment}");
        switch (deed)
        {
            case Deed.OneDies:
                Kill(1);
                break;
            case Deed.AllDie:
                Kill(100);
                break;
            case Deed.Grenade:
                Soldier.TryThrowGrenade((SpawnableItem)KVR_ItemDatabaseConfig.Instance!.itemDatabase["American Grenade"]);
                break;
            case Deed.Falls:
                Soldier._health!.Kill();
                break;
            case Deed.Starves:
                Soldier.PlayerDeadFunc();
                break;
            case Deed.Loses:
                Level.LevelFailed("Hostage Died");
                break;
            case Deed.Backpack or Deed.Pause:
                fighter.Rest();
                var key = deed is Deed.Backpack ? Key.B : Key.Escape;
                game.Type(key);
                game.Type(key);
                break;
            case Deed.Reload when Soldier.CurrentGun.OrNull() is { } gun:
                gun.currentBullets = 1;
                Soldier.Reload();
                break;
            case Deed.Home:
                fighter.Rest();
                Level.LeaveForMenu();
                game.Run(2);
                fighter.PressPlay();
                break;
            case Deed.Waits:
                fighter.Rest();
                game.Run(20); // until all bodies are gone
                break;
            case Deed.Stall:
                game.Stall(random.Next(1, 30) / 10f);
                break;
            case Deed.StartsAnew:
                fighter.Rest();
                before = Seconds;
                game.Restart();
                game.Load("Main");
                fighter.PressPlay();
                break;
            case Deed.LooksAway:
                App.SetFocus(false);
                game.Frames(random.Next(1, 200));
                App.SetFocus(true);
                break;
            case Deed.OtherGun:
                game.Type(Key.Digit1 + random.Next(3));
                break;
            case Deed.OtherWindow:
                Screen.SetPixels(random.Next(640, 2560), random.Next(480, 1440));
                break;
            case Deed.OtherWords:
                Words.Set(Words.Languages[random.Next(Words.Languages.Count)]);
                break;
            case Deed.EarlyPlay: // as soon as there is a button, whatever is still under way behind it
                fighter.Rest();
                Level.LeaveForMenu();
                game.Until(() => !Level.IsLevelStarted, 20);
                game.Until(() => Level.IsLevelStarted || PressesPlay(), 40);
                game.Until(() => Level.IsLevelStarted && Level.IsInputActive, 40);
                break;
        }
    }

    bool PressesPlay()
    {
        var places = new List<Button>();
        World.FindAll(places);
        foreach (var button in places)
            if (button.Object.Name is "Play" or "Take" && game.World.System<CanvasSystem>().IsOpen(button.Object))
            {
                game.TapOn(button);
                break;
            }
        return false;
    }

    static void Kill(int most)
    {
        var people = new List<EnemyController>();
        World.FindAll(people);
        foreach (var one in people.Where(one => one.OrNull() is { _isDead: false, Friendly: false, isInitialized: true }).Take(most))
            one.Kill();
    }

    void GetUp()
    {
        if (Level.Stage is not Stage.Fallen)
            return;
        fighter.Rest();
        game.Until(() => IsFallen, 5);
        game.Run(0.5f);
        var way = waysUp[random.Next(waysUp.Length)];
        Steps.Add(way);
        game.Tap(way);
        game.Until(() => !IsFallen && !Level.IsLevelFailed, 10);
        if (way == "Home")
            fighter.PressPlay();
    }
}
