namespace Duskline.Game;

/// <summary>What the player sees at this stop, and how fast the view turns.</summary>
public sealed partial class PlayerTrigger
{
    const float NearestZoom = 7;
    const float WidestZoom = 60;

    bool IsSniperView =>
        ChangeGunTo == ChangeGunType.Sniper || Player.OrNull() is { currentGunType: GunType.Sniper };

    /// <summary>He leans out and aims.</summary>
    public void ZoomInFunc()
    {
        ZoomInEvent.Raise();
        ShowControls(false);
        if (Movement && SlowMotion)
        {
            MovementAnimation.OrNull()?.Restart();
            if (FirstCollider.OrNull() is { } volume)
                volume.Enabled = false;
        }
        if (GameManager.Instance.OrNull() is not { } game)
            return;
        if (IsSniperView)
        {
            Show(SniperCamera, true);
            SetSensitivity(Zoomed(0.04f, 0.07f) * game.CameraSensitivityMultipliar);
            if (SniperCamera.Alive())
                SniperCamera.Fov = ZoomSettings;
            SetOutlines(Zoomed(0.5f, 1.5f));
        }
        else
        {
            Show(RifleCamera, true);
            SetSensitivity(game.CameraPistolAndRifletSensitivity * game.CameraSensitivityMultipliar);
        }
    }

    /// <summary>Back behind his cover.</summary>
    public void ZoomOutFunc()
    {
        ZoomOutEvent.Raise();
        if (IsSniperView)
        {
            Show(SniperCamera, false);
            SetOutlines(-1);
        }
        else
            Show(RifleCamera, false);
        if (GameManager.Instance.OrNull() is { } game)
            SetSensitivity(game.CameraDefaultSensitivity * game.CameraSensitivityMultipliar);
        ShowControls(true);
    }

    float Zoomed(float near, float wide) => Maths.Remap(ZoomSettings, NearestZoom, WidestZoom, near, wide);

    void SetOutlines(float width)
    {
        if (TryEnsureEnemyLevelManagerAssigned())
            enemyLevelManager!.SetOutlineWidths(width);
    }

    void SetSensitivity(float value)
    {
        if (Look.Alive())
            Look.Sensitivity = value;
    }

    /// <summary>The buttons would only be in the way of the crosshair.</summary>
    static void ShowControls(bool on)
    {
        if (GameManager.Instance.OrNull()?.currentInGame.OrNull() is not { } hud)
            return;
        var canvas = hud.Get<Canvas>().OrNull() ?? hud.Object.GetInChildren<Canvas>(inactive: true);
        if (canvas.Alive())
            canvas.Enabled = on;
    }

    /// <summary>How near the camera follows on the way here.</summary>
    public void SetCameraDistance()
    {
        if (Player.OrNull()?.PlayerFollowCamera.OrNull()?.Object.OrNull() is not { } camera)
            return;
        camera.LocalPosition = new(
            camera.LocalPosition.X,
            Maths.Remap(FollowCameraDistance, 0, 1, 3.09f, 2.2f),
            Maths.Remap(FollowCameraDistance, 0, 1, -4.44f, -2.16f)
        );
    }

    /// <summary>The slow moment is over: he stands at the stop itself.</summary>
    public void OutFromSlowMotion()
    {
        MovementAnimation.OrNull()?.Pause();
        if (Player.OrNull() is { } player)
            player.Object.Position = Object.Position;
    }
}
