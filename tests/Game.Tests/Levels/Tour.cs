using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests.Levels;

/// <summary>
/// Plays on and on as somebody of steady skill: through every place, down now and then, back by each button of the
/// defeat screen, and with what he earns he gets better. Notes how each segment went.
/// </summary>
sealed class Tour : IDisposable
{
    /// <summary>How one segment went, from its first step to the chest.</summary>
    public sealed record Leg(string Segment)
    {
        public double Seconds;
        public int Falls;
        public int Hits;
        public float Damage;

        /// <summary>Somebody fired at him.</summary>
        public bool IsFought;
        public int Shots;
        public int Bullets;
        public int Money;
        public int Tags;
        public int Upgrades;

        public override string ToString() =>
            $"{Segment,-10}{Seconds,6:0} s{Falls,4} falls{Hits,4} hits{Damage,6:0} damage{Shots,5} shots"
            + $"{Bullets,5} bullets left{Money,6} money{Tags,4} tags{Upgrades,3} upgrades";
    }

    static readonly string[] ways = ["Revive", "Retry", "Home"];
    readonly ScriptedPlayer player;
    int falls;

    public TestHost Game { get; }
    public List<Leg> Legs { get; } = [];

    /// <summary>Lets himself be shot in every so many segments, always the same; 0 = never.</summary>
    public int FallsEvery { get; init; }

    static GameManager Level => GameManager.Instance!;
    static KVR_GameScreenManager Screens => KVR_GameScreenManager.Instance!;
    static int Owned(string item) => KVR_InventoryInstance.Instance!.DefaultInventory!.GetQuantity(item);

    public Tour(int seed = 1, bool careless = false, bool eager = false)
    {
        Game = new TestHost(seed) { Slowness = Wish.Slowness(seed) };
        Game.Load("Main");
        player = new ScriptedPlayer(Game)
        {
            BuysUpgrades = true,
            IsCareless = careless,
            IsEager = eager,
            UsesMouse = Wish.For("MOUSE", 0) == 1,
        };
        player.PressPlay();
    }

    public void Dispose() => Game.Dispose();

    public Leg PlaySegment()
    {
        var road = EnvironmentManager.Instance!;
        var leg = new Leg(road.GetCurrentEnvironment()!.ID);
        int here = road.currentLevel;
        var soldier = Level._playerManager!;
        double begun = World.Clock.Now;
        int chests = player.ChestsOpened;
        int upgrades = player.Upgrades;
        int shots = soldier._TotalShot;
        float health = soldier._health!.CurrentHealth;
        (int money, int tags) = (Owned("Money"), Owned("Soldier Tag"));
        int place = road.levelList.FindIndex(segment => segment.ID == leg.Segment);
        bool wantsToFall = FallsEvery > 0 && place % FallsEvery == FallsEvery - 1;
        while (player.ChestsOpened == chests)
        {
            player.IsReckless = wantsToFall;
            player.Until(Happens, 240);
            if (!Screens.currentFailScreen.Alive())
                continue;
            leg.Falls++;
            wantsToFall = false;
            player.IsReckless = false;
            GetUp(ways[falls++ % ways.Length]);
        }
        leg.Seconds = World.Clock.Now - begun;
        leg.Shots += Math.Max(0, soldier._TotalShot - shots);
        (leg.Money, leg.Tags) = (Owned("Money") - money, Owned("Soldier Tag") - tags);
        leg.Bullets = Owned(EquipmentManager.Bullets);
        player.Until(() => road.currentLevel != here || Screens.currentFailScreen.Alive(), 30);
        if (road.currentLevel == here) // he starved at the chest
        {
            GetUp(ways[0]);
            player.Until(() => road.currentLevel != here, 30);
        }
        leg.Upgrades = player.Upgrades - upgrades;
        Legs.Add(leg);
        return leg;

        bool Happens()
        {
            float now = soldier._health!.CurrentHealth;
            if (now < health)
                leg.Hits++;
            leg.Damage += Math.Max(0, health - now);
            health = now;
            leg.IsFought |= Level._enemyLevelManager!._allEnemyList.Exists(HasFired);
            if (soldier._TotalShot < shots)
                (leg.Shots, shots) = (leg.Shots + shots, 0);
            return Screens.currentFailScreen.Alive() || player.ChestsOpened > chests;
        }
    }

    static bool HasFired(EnemyController enemy) =>
        enemy.CurrentGun.OrNull() is { } gun && gun.currentBullets < gun.magazineSize;

    void GetUp(string way)
    {
        player.Rest();
        Game.Run(0.5f);
        Game.Tap(way);
        Game.Until(() => !Screens.currentFailScreen.Alive() && !Level.IsLevelFailed, 10);
        if (way == "Home")
            player.PressPlay();
    }
}
