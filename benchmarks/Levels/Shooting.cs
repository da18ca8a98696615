/*
 * Measures fights in which a simulated finger makes the player lean out and shoot. Prepare starts
 * the game at its first stop, sets the gun's damage to zero and plays two rounds as a trial. Play
 * feeds the touches and advances the frames; SlowestFrames and SecondOfPlay differ only in how
 * many they ask for. Shot casts its bullet directly and touches no input.
 */
using Duskline.Engine;
using Duskline.Game;

namespace Duskline.Benchmarks;

/// <summary>The player leans out, empties his magazine on two who never fall, and ducks again.</summary>
abstract class PlayerShoots : AtTheFirstStop
{
    /// <summary>
    /// At 60 frames a second a round lasts 5 s: the finger goes down at frame 0, lifts at 200, and
    /// 100 frames pass without it.
    /// </summary>
    const int Round = 300;
    const int Held = 200;
    const int Finger = 1;
    /// <summary>
    /// Counts on across calls, so that a Run of a single frame continues the round where the last
    /// one stopped.
    /// </summary>
    int frame;

    protected static PlayerManager Soldier => GameManager.Instance!._playerManager!;

    public override void Prepare()
    {
        base.Prepare();
        GameManager.Instance!.Play();
        for (int i = 0; i < 300; i++)
            Frame();
        // Without damage nobody falls to his bullets, and later rounds find the same opponents.
        Soldier.CurrentGun!.Damage = 0;
        Soldier.CurrentGun.maxBullets = -1;
        Play(2 * Round);
        // A fight without shots would otherwise pass as a fast figure.
        if (Soldier._TotalShot == 0)
            throw new InvalidOperationException("He does not shoot.");
    }

    protected void Play(int frames)
    {
        var input = World.Current.System<InputSystem>();
        for (int i = 0; i < frames; i++, frame++)
        {
            if (frame % Round == 0)
                input.Press(Finger, new(Screen.Width / 2f, Screen.Height / 2f));
            else if (frame % Round == Held)
                input.Lift(Finger);
            // Refilled before each frame, so that enemy fire cannot wear him down over thousands
            // of frames.
            Soldier._health!.Health = Soldier._health.MaxHealth;
            Frame();
        }
    }
}

sealed class SlowestFrames : PlayerShoots
{
    public override string Name => "The slowest hundredth of a fight's frames";
    public override double GoalMicroseconds => 2000;
    public override double Share => 0.99;

    public override void Run() => Play(1);
}

sealed class SecondOfPlay : PlayerShoots
{
    public override string Name => "A second of play, thirty times faster than life";
    /// <summary>
    /// 33,333 µs for 60 frames, or about 556 µs for each.
    /// </summary>
    public override double GoalMicroseconds => 1_000_000 / 30d;

    public override void Run() => Play(60);
}

sealed class Shot : PlayerShoots
{
    public override string Name => "A shot with all it shows, until the next";
    public override double GoalMicroseconds => 16_000;

    /// <summary>Flash, bullet, dust, crosshair and sounds; the same for each.</summary>
    public override double GoalBytes => 10_000;

    public override void Prepare()
    {
        base.Prepare();
        GameManager.Instance!.IsInCheckPoint = true;
    }

    public override void Run()
    {
        var eye = Soldier._mainCamera!.Object;
        // A full magazine for each call, so that no shot meets an empty one.
        Soldier.CurrentGun!.currentBullets = Soldier.CurrentGun.magazineSize;
        Soldier.RayCastForShot(Soldier.GetCameraForward(), eye.Forward);
        for (int i = 0; i < 8; i++)
            Frame();
    }
}
