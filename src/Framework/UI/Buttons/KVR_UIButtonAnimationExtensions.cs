using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>Lets a button come in when it is switched on, and grow under the pointer.</summary>
public sealed class KVR_UIButtonAnimationExtensions : Component, IPointerEnter, IPointerExit
{
    /// <summary>None = the one on the same object.</summary>
    public KVR_UIButton? KVR_UIButton;
    public bool useOnEnabledAnimation = true;
    public AnimationOptions onEnabledAnimationOptions = new();
    public bool useHoverAnimation;
    public ScaleShakePunchAnimationOptions buttonHoverAnimationOptions = new();

    // Heard only together with the growing.
    public bool useHoverSFX;
    public KVR_AudioPlay? onHoverSFX;
    public bool useUnhoverSFX;
    public KVR_AudioPlay? onUnhoverSFX;

    Vector3 _originalScale;

    [LiveOrNull]
    KVR_UIButton? Owner => KVR_UIButton.OrNull() ?? Get<KVR_UIButton>();

    [LiveOrNull]
    public Rect? buttonRect => Owner?.buttonRect.OrNull() ?? Get<Rect>();

    [LiveOrNull]
    public CanvasGroup? canvasGroup => Owner?.canvasGroup.OrNull() ?? Get<CanvasGroup>();

    protected override void OnEnable()
    {
        if (buttonRect is not { } rect)
            return;
        _originalScale = rect.Object.LocalScale;
        if (useOnEnabledAnimation)
            OnEnableAnimation();
    }

    public void OnEnableAnimation()
    {
        if (buttonRect is { } rect)
            KVR_UIAnimationHelper.EasyAnimateIn(
                rect,
                onEnabledAnimationOptions,
                targetPos: rect.At,
                group: canvasGroup
            );
    }

    void IPointerEnter.OnPointerEnter(PointerEvent e) => OnHover();

    void IPointerExit.OnPointerExit(PointerEvent e) => OnUnhover();

    public void OnHover()
    {
        if (!useHoverAnimation || buttonRect is not { } rect)
            return;
        KVR_UIAnimationHelper.ScaleShakePunchAnimation(rect, buttonHoverAnimationOptions);
        if (useHoverSFX)
            onHoverSFX?.Play(Object);
    }

    public void OnUnhover()
    {
        if (!useHoverAnimation || buttonRect is not { } rect)
            return;
        Tween
            .Scale(rect.Object, _originalScale, buttonHoverAnimationOptions.time)
            .Ease(buttonHoverAnimationOptions.ease)
            .RealTime();
        if (useUnhoverSFX)
            onUnhoverSFX?.Play(Object);
    }
}
