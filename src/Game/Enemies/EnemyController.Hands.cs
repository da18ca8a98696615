namespace Duskline.Game;

/// <summary>The gun in his hands: which one, how it is held, and loading it.</summary>
public sealed partial class EnemyController
{
    const float WeightTime = 0.5f;

    [State] public Gun? CurrentGun;
    [State] public bool Reloading;
    Tween? aimWeight;
    Tween? lookWeight;
    Tween? armWeight;

    void TakeGuns()
    {
        if (!_autoAssigner.Alive())
            return;
        CurrentGun = _autoAssigner.Rifle;
        HoldGrip();
        _headBone = Rig.OrNull()?.head;
        var gun = _autoAssigner.Rifle.OrNull() ?? _autoAssigner.Pistol;
        if (aimIk.Alive())
            aimIk!.Aimed = gun.OrNull()?.muzzle.OrNull() ?? gun.OrNull()?.Object;
    }

    void HoldGrip()
    {
        if (armIk.Alive())
            armIk!.Target = _enemyGunHoldPoint;
        if (aimIk.Alive() && SpawnBulletPoint.Alive())
            aimIk!.Aimed = SpawnBulletPoint;
    }

    void SetArmEnabled(bool on)
    {
        if (armIk.Alive())
            armIk!.Enabled = on;
    }

    /// <summary>Puts the gun he should have into his hands.</summary>
    public void SetHandGrab()
    {
        switch (_handGrabType)
        {
            case HandGrabType.FreeHand:
                SetArmEnabled(false);
                _animator.OrNull()?.Set("NoGunWalk", true);
                SetGunActive(false);
                break;
            case HandGrabType.Rifle:
            case HandGrabType.Pistol:
                SwitchGun(_handGrabType == HandGrabType.Rifle);
                SetArmEnabled(true);
                break;
        }
        CurrentGun.OrNull()?.Initialize(null, null);
    }

    /// <summary>Rifle (true) or pistol.</summary>
    public void SwitchGun(bool rifle)
    {
        if (!_autoAssigner.Alive())
            return;
        CurrentGun = rifle ? _autoAssigner.Rifle : _autoAssigner.Pistol;
        HoldGrip();
        _autoAssigner.Pistol.OrNull()?.Object.SetActive(!rifle);
        _autoAssigner.Rifle.OrNull()?.Object.SetActive(rifle);
    }

    public void SetGunActive(bool value) => CurrentGun.OrNull()?.Object.SetActive(value);

    void StartAnimations()
    {
        if (_startAnimationType != StartAnimationType.Sitting)
            return;
        SetGunActive(false);
        _animator.OrNull()?.Set("Sitting", true);
        SwitchOff(_agent);
        SwitchOff(_patrol);
        SetArmEnabled(false);
    }

    /// <summary>Gets up, with his pistol drawn.</summary>
    public void SittingAnimationDone()
    {
        _animator.OrNull()?.Set("Sitting", false);
        if (_agent.Alive())
            _agent.Enabled = true;
        SetArmEnabled(true);
        SwitchGun(false);
        SetGunActive(true);
    }

    public void TryReload()
    {
        if (!Reloading && CurrentGun.OrNull() is { needsReload: true })
            Reload();
    }

    public void Reload()
    {
        SetIkWeigths(0f);
        SetArmIk(0);
        _animator.OrNull()?.SetTrigger("Reload");
        Reloading = true;
    }

    public void ReloadEnd()
    {
        if (!Reloading)
            return;
        Reloading = false;
        CurrentGun.OrNull()?.Reload();
        if (_isDead)
            return;
        if (aimActive)
            SetIkWeigths(1f);
        SetArmIk(1);
    }

    public void SetIkWeigths(bool value) => SetIkWeigths(value ? 1f : 0);

    /// <summary>How strongly eyes and gun follow the target.</summary>
    public void SetIkWeigths(float value)
    {
        if (Reloading)
            return;
        SetAimIkWeight(value);
        SetLookAtIkWeight(value);
    }

    public void SetAimIkWeight(float value)
    {
        if (_isDead || aimController.OrNull() is not { } aim || aim.Weight == value)
            return;
        aimWeight?.Kill();
        aimWeight = Tween.Value(() => aim.Weight, weight => aim.Weight = weight, value, WeightTime).Link(aim);
    }

    public void SetLookAtIkWeight(float value)
    {
        if (_isDead || lookAtIk.OrNull() is not { } look || !look.Target.Alive() || look.Weight == value)
            return;
        lookWeight?.Kill();
        lookWeight = Tween.Value(() => look.Weight, weight => look.Weight = weight, value, WeightTime).Link(look);
    }

    /// <summary>How firmly the left hand holds the gun.</summary>
    public void SetArmIk(float value)
    {
        if (_isDead || armIk.OrNull() is not { } arm)
            return;
        armWeight?.Kill();
        armWeight = Tween
            .Value(
                () => arm.PositionWeight,
                weight => arm.PositionWeight = arm.RotationWeight = weight,
                value,
                WeightTime
            )
            .Link(arm);
    }
}
