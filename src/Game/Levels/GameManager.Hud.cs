using quillmoor.uimanager.runtime;

namespace Duskline.Game;

/// <summary>What the player reads and presses while he fights.</summary>
public sealed partial class GameManager
{
    static readonly Color flashOfJoy = new(1, 0.922f, 0.016f);
    static readonly Color flashOfDanger = new(1, 0, 0);

    /// <summary>The reload button waits beside its place.</summary>
    const float ReloadHidden = 100;

    /// <summary>Red flash, attention and status bars, above everything of the fight.</summary>
    [State] public KVR_UIElement? DamageElement;
    [State] public Canvas? ReticleCanvas;
    bool isReticleShown = true;
    Canvas? damageElementCanvas;
    Tween? damageScreenEffectTween;
    Tween? showReloadButtonTween;
    bool isDamageElementComing;
    KVR_UIElement? currentOnboardingBlocker;
    bool onboardingBlockerActive;

    void BindHud()
    {
        if (currentInGame.OrNull() is not { } hud)
            return;
        Bind(hud.ButtonAt(HudParts.Buttons.ReloadButton), OnReloadButtonClicked);
        Bind(hud.ButtonAt(HudParts.Buttons.Backpack), OnInventoryButtonClicked);
        if (hud.ObjectAt(HudParts.Objects.Touch) is not { } touch)
            return;
        if (touch.Get<FingerDown>().OrNull() is { } down)
        {
            down.OnDown.Remove(FingerDown);
            down.OnDown.Add(FingerDown);
        }
        if (touch.Get<FingerUp>().OrNull() is { } up)
        {
            up.OnUp.Remove(FingerUp);
            up.OnUp.Add(FingerUp);
        }
    }

    static void Bind(Button? button, Action click)
    {
        if (!button.Alive())
            return;
        button.OnClick.Remove(click);
        button.OnClick.Add(click);
    }

    void SetHudAlpha(float alpha)
    {
        if (currentInGame.OrNull()?.AnimationObjectCanvasGroup.OrNull() is not { } group)
            return;
        // It may still be fading in or out.
        Tweens.CompleteAll(group);
        group.Alpha = alpha;
    }

    /// <summary>Nothing lies over the view for a moment, though the fight is not over.</summary>
    internal void HideDisplay(bool hidden)
    {
        SetHudAlpha(hidden ? 0 : 1);
        bool shown = !hidden && Stage is Stage.Fighting;
        ShowReticle(shown);
        SetDamageElementActive(shown);
    }

    void ShowReticle(bool on)
    {
        isReticleShown = on;
        if (Here.Equipment is not { } equipment)
            return;
        if (equipment.Reticle.Alive())
            ApplyReticle();
        else
        {
            // It comes later, and must not stand over the menu then.
            equipment.OnReticleSpawned -= ApplyReticle;
            equipment.OnReticleSpawned += ApplyReticle;
        }
    }

    void ApplyReticle()
    {
        if (!this.Alive() || Here.Equipment?.Reticle.OrNull() is not { } reticle)
            return;
        if (!ReticleCanvas.Alive())
            ReticleCanvas = reticle.Object.GetInParents<Canvas>();
        if (!ReticleCanvas.Alive() || ReticleCanvas.Enabled == isReticleShown)
            return;
        ReticleCanvas.Enabled = isReticleShown;
        reticle.Recentre();
    }

    public void OnReloadButtonClicked() => _playerManager.OrNull()?.Reload();

    public void OnInventoryButtonClicked() => OpenInventoryInGame(null);

    /// <summary>Slides the button in when there is something to reload.</summary>
    public void ShowReloadButton(bool show)
    {
        showReloadButtonTween?.Kill();
        if (currentInGame.OrNull()?.ButtonAt(HudParts.Buttons.ReloadButton) is { } button)
            showReloadButtonTween = Tween
                .MoveLocalX(button.Object, show ? 0 : ReloadHidden, 0.5f)
                .Ease(show ? Ease.OutBack : Ease.InBack);
    }

    // Danger.

    void SpawnDamageElement()
    {
        if (DamageElement.Alive() || isDamageElementComing || !DamageImage.IsSet)
            return;
        isDamageElementComing = true;
        Here.Screens?.SpawnPopupWithAssetReference(
            DamageImage,
            null,
            overlay =>
            {
                isDamageElementComing = false;
                DamageElement = overlay;
                if (overlay.ImageAt(DangerParts.Images.Hit) is { } flash)
                    flash.Color = flash.Color with { A = 0 };
                RegisterPlayerHealthBars();
            }
        );
    }

    /// <summary>The meter of how long he has been in the open.</summary>
    public void SettAtentionRootActive(bool active)
    {
        if (!currentInGame.Alive())
            return;
        DamageElement.OrNull()?.ObjectAt(DangerParts.Objects.Meter)?.SetActive(active);
        if (!active)
            SetttentionTextActive(false);
    }

    public void SetttentionTextActive(bool active) =>
        DamageElement.OrNull()?.TextAt(DangerParts.Texts.MeterWarning)?.Object.SetActive(active);

    public void SetAttentionFillAmount(float amount)
    {
        if (DamageElement.OrNull()?.ImageAt(DangerParts.Images.MeterFill) is { } meter)
            meter.Fill = amount;
    }

    public void SetAttentionFillColor(Color color)
    {
        if (DamageElement.OrNull()?.ImageAt(DangerParts.Images.MeterFill) is { } meter)
            meter.Color = color;
    }

    public void SetDamageElementActive(bool active)
    {
        if (!DamageElement.Alive())
            return;
        if (!damageElementCanvas.Alive())
            damageElementCanvas = DamageElement.Get<Canvas>();
        if (damageElementCanvas.Alive())
            damageElementCanvas.Enabled = active;
        else
            DamageElement.Object.SetActive(active);
    }

    /// <summary>He was hit: the picture's edge flashes red.</summary>
    public void DamageScreenEffect()
    {
        damageScreenEffectTween?.Kill();
        if (DamageElement.OrNull()?.ImageAt(DangerParts.Images.Hit) is not { } flash)
            return;
        flash.Color = flash.Color with { A = 1 };
        damageScreenEffectTween = Tween.Alpha(flash, 0, 0.5f).Delay(0.3f);
    }

    /// <summary>Lets the bars on the screen follow the soldier's health.</summary>
    public void RegisterPlayerHealthBars()
    {
        if (_playerManager.OrNull()?._health.OrNull() is not { } health)
            return;
        health.Bar01.Clear();
        health.Bar02.Clear();
        AddBars(health, currentInGame);
        AddBars(health, DamageElement);
        health.RefreshBars();
    }

    static void AddBars(KVR_Health health, KVR_UIElement? from)
    {
        if (from.OrNull()?.SliderAt(HudParts.Sliders.Health) is { } first)
            health.Bar01.Add(first);
        if (from.OrNull()?.SliderAt(HudParts.Sliders.SecondHealth) is { } second)
            health.Bar02.Add(second);
    }

    // The backpack.

    /// <summary>Says that something in the backpack is worth a look.</summary>
    public void SetBackpackNotificationActive(bool value) =>
        currentInGame.OrNull()?.ObjectAt(HudParts.Objects.BackpackNew)?.SetActive(value);

    public bool IsBackpackNotificationActive() =>
        currentInGame.OrNull()?.ObjectAt(HudParts.Objects.BackpackNew) is { ActiveSelf: true };

    public void AnimateBackpackUpgradable()
    {
        if (currentInGame.OrNull()?.ObjectAt(HudParts.Objects.BackpackIcon) is { } icon)
            Tween.Scale(icon, 0.1f, 1).Relative().Ease(Ease.InOutSine).Loops(-1, Loop.Yoyo);
        PulseBackpack(flashOfJoy);
    }

    public void AnimateBackpackStatusDeath() => PulseBackpack(flashOfDanger);

    void PulseBackpack(Color color)
    {
        if (currentInGame.OrNull()?.ImageAt(HudParts.Images.BackpackIcon) is { } picture)
            Tween.Colour(picture, color, 1).Ease(Ease.InOutSine).Loops(-1, Loop.Yoyo);
    }

    void CalmBackpack()
    {
        if (currentInGame.OrNull() is not { } hud)
            return;
        Calm(hud.ObjectAt(HudParts.Objects.BackpackIcon));
        Calm(hud.ButtonAt(HudParts.Buttons.Backpack)?.Object);
        Calm(hud.ImageAt(HudParts.Images.BackpackIcon));
    }

    static void Calm(EngineObject? target)
    {
        if (!target.Alive())
            return;
        Tweens.RewindAll(target);
        Tweens.KillAll(target);
    }

    /// <summary>While a pointer explains something, only what it points at takes taps.</summary>
    public void SetOnboardingBlockerActive(bool active)
    {
        if (active == onboardingBlockerActive)
            return;
        onboardingBlockerActive = active;
        if (!active)
        {
            currentOnboardingBlocker.OrNull()?.Close();
            currentOnboardingBlocker = null;
        }
        else if (!currentOnboardingBlocker.Alive() && OnboardingInteractionBlocker.IsSet)
            Here.Screens?.SpawnPopupWithAssetReference(
                OnboardingInteractionBlocker,
                null,
                blocker =>
                {
                    // It may have been taken back while it loaded; left there, it would swallow every tap.
                    if (onboardingBlockerActive)
                        currentOnboardingBlocker = blocker;
                    else
                        blocker.Close();
                }
            );
    }
}
