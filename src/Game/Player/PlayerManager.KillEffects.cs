namespace Duskline.Game;

/// <summary>
/// What makes a kill feel good: a fall that lingers, two with one shot, a door kicked in slow motion.
/// </summary>
public sealed partial class PlayerManager
{
    const float SlowPace = 0.4f;
    const string SoldierLayer = "Soldier";

    public bool hitPauseActive = true;
    public bool hitPauseAlwaysOnHeadShot = true;

    /// <summary>Kills between two lingering falls: from x, below y.</summary>
    public Vector2 hitPauseInterval = new(1, 3);
    [State] public int hitPauseInternal;
    [State] public int chosenPauseInterval = -1;
    public float hitPauseDragTarget = 30;
    public float hitPauseAngularDragTarget = 100;
    public AnimOptions hitPauseInAnim = new();
    public AnimOptions hitPauseInGunAnim = new();

    /// <summary>A shot through one head may hit a second.</summary>
    public bool MultiKill;
    public KVR_AudioPlay? SlowMotionStartSound;
    [State] public bool IsSlowMotionActive;
    Tween? soundPace;
    Ray lastShot;

    public void HandleHitPause(EnemyController enemyController)
    {
        if (!hitPauseActive)
            return;
        if (chosenPauseInterval == -1)
            DrawPauseInterval();
        if (++hitPauseInternal < chosenPauseInterval)
            return;
        hitPauseInternal = 0;
        DrawPauseInterval();
        enemyController.hitPause = true;
    }

    void DrawPauseInterval() =>
        chosenPauseInterval = World.Random.Range((int)hitPauseInterval.X, (int)hitPauseInterval.Y);

    public void HandleHitPauseHeadShot(EnemyController enemyController)
    {
        if (hitPauseActive && hitPauseAlwaysOnHeadShot)
            enemyController.hitPause = true;
        else
            HandleHitPause(enemyController);
    }

    // Two heads in one line.

    // On the shot's own way: along the middle of the view somebody beside it would fall. No longer than this the first
    // one lets anything through, or the next bullets of a quick rifle would miss him.
    bool LookThroughHead(EnemyController first, out Hit hit)
    {
        first.SetRagdollLayer(Layers.NoRays);
        bool met = Physics.Raycast(
            lastShot.Origin,
            lastShot.Direction,
            float.PositiveInfinity,
            ShootingLayer,
            out hit
        );
        first.SetRagdollLayer(Layers.Number(SoldierLayer));
        return met;
    }

    public bool DoubleKillChecked(EnemyController enemy) =>
        MultiKill && LookThroughHead(enemy, out var hit) && hit.Collider.Object.Tag == "EnemyHead";

    public void KilledDoubleEnemy(EnemyController FirstEnemy)
    {
        if (
            LookThroughHead(FirstEnemy, out var hit)
            && hit.Collider.Object.GetInParents<EnemyController>().OrNull() is { } second
            && second._health.OrNull() is { } health
        )
        {
            if (
                IsFinalStretch
                && _enemyLevelManager!.CountFighters(out _) <= 2
                && CurrentGun!.Damage * 2 >= health.HealthAi
            )
            {
                Freeze(FirstEnemy);
                Run(LastBulletEffectFunc(hit, true, true));
                _TotalHeadShot += 2;
                _TotalKills++;
                _TotalKillsInLevel++;
            }
            else
                KillBoth(FirstEnemy, second, health, hit);
        }
    }

    void KillBoth(EnemyController first, EnemyController second, KVR_Health health, in Hit hit)
    {
        var direction = FromCamera(hit);
        first.GetDamage(direction, hit.Point, health.LethalDamage());
        second.HeadShotEffect();
        if (health.isDead)
            return;
        Log.Info("Multi kill", this);
        Wound(second, hit, health.LethalDamage());
        second.HeadShotEffect();
        HeadKillEvent.Raise();
        HeadKillEvent.Raise();
        _TotalHeadShot += 2;
        _TotalKills += 2;
        _TotalKillsInLevel += 2;
        if (health.isDead)
            _LastKilledEnemy = second;
    }

    // A slow moment.

    public IEnumerator<Wait> SlowMotionAnim(PlayerTrigger stop)
    {
        SlowMotionStartSound?.Play();
        yield return Wait.Seconds(stop.SlowMotionAnimEndTime);
        ZoomInputDisable = true;
        if (Game.Alive())
            Game.SlowMotionMultiplier = SlowPace;
        IsSlowMotionActive = true;
        SlowSounds(1);
        SlowMotionStartEvent.RaiseEach(heard => heard());
        TryZoomIn();
        DoorKickEvent.RaiseEach(heard => heard());
    }

    public void SlowMotionFinish()
    {
        IsSlowMotionActive = false;
        SlowSounds(0);
        SlowMotionFinishEvent.RaiseEach(heard => heard());
    }

    void SlowSounds(float depth)
    {
        soundPace?.Kill();
        soundPace = Tween.Value(() => Mixer.SlowMotion, pace => Mixer.SlowMotion = pace, depth, seconds: 0.3f);
    }

    public void OutFromSlowMotion()
    {
        var stop = CurrentPlayerTrigger;
        GoNextPoint();
        _animator.OrNull()?.ResetTrigger("Walk");
        stop.OrNull()?.OutFromSlowMotion();
        EndSlowMotion();
    }

    /// <summary>Also for a new figure: those who would have ended it are gone with the old street.</summary>
    void EndSlowMotion()
    {
        ZoomInputDisable = false;
        if (Game.Alive())
            Game.SlowMotionMultiplier = 1;
        SlowMotionFinish();
    }
}
