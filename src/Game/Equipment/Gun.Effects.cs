namespace Duskline.Game;

/// <summary>What is seen and heard of a gun.</summary>
public sealed partial class Gun
{
    const string UsualBullet = "PlayerBullet";
    const float MagazineToss = 2;
    const float NewMagazineAfter = 1;
    const float OldMagazineGoesAfter = 4;
    static readonly Vector3 magazineBox = new(0.03f, 0.16f, 0.08f);

    public string muzzleFlashName = "FX_muzzle_fire_01 Variant";
    public string bulletName = UsualBullet;
    public KVR_AudioPlay? ShotSound;
    public KVR_AudioPlay? ReloadSound;

    /// <summary>The new magazine goes in.</summary>
    public KVR_AudioPlay? MagazineSound;

    /// <summary>He takes it in place of another.</summary>
    public KVR_AudioPlay? DrawSound;

    /// <summary>A trigger that is pulled in vain.</summary>
    public KVR_AudioPlay? EmptySound;

    /// <summary>What it throws out at each shot; none if nobody is near enough to see it.</summary>
    public string shellName = "";

    /// <summary>Where the shells come out, in the gun's own axes.</summary>
    static readonly Vector3 breech = new(0.03f, 0.06f, 0.08f);

    /// <summary>How the camera trembles at a shot of the player: the name of a shake.</summary>
    public string Recoil = "Shot";

    /// <summary>Degrees by which such a shot throws the view up.</summary>
    public float Kick = 0.45f;

    /// <summary>One shot towards a point. Callers look into the magazine first.</summary>
    public void Shoot(Vector3 hitPoint, Action? onMoveComplete = null)
    {
        Flash();
        currentBullets--;
        onBulletsChanged.Raise(currentBullets, magazineSize);
        var from = muzzle.Alive() ? muzzle.Position : Object.Position;
        FromPool(
            string.IsNullOrWhiteSpace(bulletName) ? UsualBullet : bulletName,
            shot =>
            {
                shot.SetPose(from, Maths.LookRotation(hitPoint - from));
                shot.SetActive(true);
                if (shot.Get<Bullet>().OrNull() is not { } bullet)
                    return;
                bullet.TargetPosition = hitPoint;
                bullet.MoveBulletToTarget(onMoveComplete);
            }
        );
    }

    /// <summary>What a shot is at the gun: fire at its muzzle, a shell, the bang.</summary>
    public void Flash()
    {
        var (from, turn) = muzzle.Alive()
            ? (muzzle.Position, muzzle.Rotation)
            : (Object.Position, Object.Rotation);
        FromPool(
            muzzleFlashName,
            flash =>
            {
                flash.SetPose(from, turn);
                flash.SetActive(true);
            }
        );
        ThrowShell();
        ShotSound?.Play(Object);
    }

    void ThrowShell()
    {
        if (shellName == "")
            return;
        var place = Object.Position + Vector3.Transform(breech, Object.Rotation);
        var way = Maths.LookRotation(Object.Right + Object.Up);
        FromPool(
            shellName,
            shell =>
            {
                shell.SetPose(place, way);
                shell.SetActive(true);
            }
        );
    }

    void FromPool(string name, Action<SceneObject> ready)
    {
        if (KVR_ObjectPooler.Instance.OrNull() is { } pool)
            pool.GetPooledObject(name, ready);
        else
            Log.Error("Failed to retrieve or create a pooled object.", this);
    }

    /// <summary>What is seen and heard when a reload begins.</summary>
    public void ReloadStarted()
    {
        onReloadStarted.Raise();
        ReloadSound?.Play(Object);
        if (!magazine.Alive() || !magazine.ActiveSelf)
            return;
        var dropped = World.Clone(magazine);
        dropped.SetParent(null);
        dropped.SetPose(magazine.Position, magazine.Rotation);
        magazine.SetActive(false);
        // It lies on the ground, but stops no bullet.
        dropped.SetLayerBelow(Layers.NoRays);
        dropped.GetOrAdd<BoxCollider>().Size = magazineBox;
        var body = dropped.GetOrAdd<Body>();
        body.Fast = true;
        body.AddForce(Object.Forward * MagazineToss, ForceMode.Impulse);
        Tween.Call(NewMagazineAfter, () => magazine.OrNull()?.SetActive(true)).RealTime();
        World.Destroy(dropped, NewMagazineAfter + OldMagazineGoesAfter, realTime: true);
    }

    /// <summary>His hand has put the new magazine in: the clips say when, as he gets quicker with time.</summary>
    public void MagazineIn()
    {
        magazine.OrNull()?.SetActive(true);
        MagazineSound?.Play(Object);
    }
}
