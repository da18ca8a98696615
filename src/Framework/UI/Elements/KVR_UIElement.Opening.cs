using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

public partial class KVR_UIElement
{
    readonly List<Tween> OpenAnimationTweens = [];
    readonly List<Tween> CloseAnimationTweens = [];
    Tween? closeTimer;

    /// <summary>Whether closing takes time.</summary>
    public bool HasAnimation() =>
        ((CloseAnimation.slide || CloseAnimation.zoom) && AnimationObjectRect.Alive())
        || (CloseAnimation.fade && AnimationObjectCanvasGroup.Alive());

    /// <summary>Opens it, or hides it at once without a word to anybody.</summary>
    public KVR_UIElement SetOpen(bool open)
    {
        if (open)
            ForceOpen();
        else
            Object.SetActive(false);
        return this;
    }

    /// <summary>Opens it even if it counts as open, as something does that was merely hidden.</summary>
    public void ForceOpen()
    {
        if (isOpening && IsOpen && Object.ActiveSelf)
            return;
        IsOpen = false;
        Open();
    }

    /// <summary>
    /// Closes it even if it counts as closed. A second press on its close button changes nothing.
    /// </summary>
    public void ForceClose()
    {
        if (isClosing)
            return;
        IsOpen = true;
        Close();
    }

    public void Open()
    {
        if (IsOpen)
            return;
        if (!initialized)
        {
            WhenInitialized(Open);
            return;
        }
        Play(openSFX, Here.Screens?.defaultOpenSFX);
        // First of all: the end of a close that is still under way hides it, or takes it away for good.
        Finish(CloseAnimationTweens);
        if (!this.Alive())
            return;
        PreOpenAction.Raise();

        var options = InTime(OpenAnimation);
        Action? ended = PostOpenAction.Raise;
        if (AnimationObjectRect.OrNull() is { } rect)
        {
            if (options.slide)
                Keep(
                    OpenAnimationTweens,
                    KVR_UIAnimationHelper.SlideInTween(rect, default, options, Take(ref ended))
                );
            if (options.zoom)
                Keep(
                    OpenAnimationTweens,
                    KVR_UIAnimationHelper.ZoomInTween(
                        rect,
                        options,
                        Take(ref ended),
                        restScale,
                        restScale * zoomFrom
                    )
                );
        }
        if (options.fade && AnimationObjectCanvasGroup.OrNull() is { } group)
            Keep(OpenAnimationTweens, KVR_UIAnimationHelper.FadeInTween(group, options, Take(ref ended)));
        if (DimGOCanvasGroup.OrNull() is { } dim)
            Keep(OpenAnimationTweens, KVR_UIAnimationHelper.FadeInTween(dim, options, null));
        IsOpen = true;
        ended.Raise();
    }

    public void Close()
    {
        if (!IsOpen)
            return;
        if (!initialized)
        {
            WhenInitialized(Close);
            return;
        }
        closeTimer?.Kill();
        Play(closeSFX, Here.Screens?.defaultCloseSFX);
        Finish(OpenAnimationTweens);
        PreCloseAction.Raise();

        var options = InTime(CloseAnimation);
        Action? ended = PostCloseAction.Raise;
        if (AnimationObjectRect.OrNull() is { } rect)
        {
            if (options.slide)
                Keep(
                    CloseAnimationTweens,
                    KVR_UIAnimationHelper.SlideOutTween(rect, default, options, Take(ref ended))
                );
            if (options.zoom)
                Keep(
                    CloseAnimationTweens,
                    KVR_UIAnimationHelper.ZoomOutTween(
                        rect,
                        options,
                        Take(ref ended),
                        restScale * zoomFrom,
                        restScale
                    )
                );
        }
        if (options.fade && AnimationObjectCanvasGroup.OrNull() is { } group)
            Keep(CloseAnimationTweens, KVR_UIAnimationHelper.FadeOutTween(group, options, Take(ref ended)));
        if (DimGOCanvasGroup.OrNull() is { } dim && Object.Active)
            Keep(CloseAnimationTweens, KVR_UIAnimationHelper.FadeOutTween(dim, options, null));
        IsOpen = false;
        if (ended is null)
            return;
        DebugKVR.Log(
            "PostCloseAction invoked directly because no animation is set or no components assigned"
        );
        ended();
    }

    /// <summary>Once: some are closed again and again and never made ready.</summary>
    void WhenInitialized(Action wish)
    {
        onInitializedAction -= wish;
        onInitializedAction += wish;
    }

    void Opening()
    {
        if (enableOnOpen)
            Object.SetActive(true);
        isOpening = true;
    }

    void Opened() => isOpening = false;

    void Closing() => isClosing = true;

    void Closed()
    {
        isClosing = false;
        if (closeAction == CloseAction.Disable || isSettings)
            Object.SetActive(false);
        else
            World.Destroy(Object);
    }

    /// <summary>Closes it after so many real seconds, however long the game stands still.</summary>
    public void CloseTimer(float time)
    {
        closeTimer?.Kill();
        closeTimer = Tween.Call(time, Close).RealTime().Link(this);
    }

    public void DestroyTimer(float time) => Tween.Call(time, Destroy).RealTime().Link(this);

    /// <summary>Closes it for good; one that is precious asks the player first.</summary>
    public void Destroy()
    {
        if (!confirmation || !KVR_UIManager.Instance.Alive())
        {
            DestroyNow();
            return;
        }
        KVR_UIManager.Instance.Spawn(confirmationPrefabName, Object, AskFirst);
    }

    void AskFirst(KVR_UIElement dialog)
    {
        dialog.Object.LocalPosition = Vector3.Zero;
        dialog
            .SetOrder(-999)
            .SetTexts(confirmationTexts)
            .SetSprites(confirmationSprites)
            .SetButtons([
                () =>
                {
                    dialog.Destroy();
                    DestroyNow();
                },
                dialog.Destroy,
            ]);
    }

    void DestroyNow()
    {
        if (Here.Screens is { } manager)
            manager.Destroy(this);
        else
            World.Destroy(Object);
    }

    void Play(KVR_AudioPlay? own, KVR_AudioPlay? usual) => (own ?? usual)?.Play(Object);

    /// <summary>In a game that stands still, a window moving in the game's time would never open.</summary>
    AnimationOptions InTime(AnimationOptions options)
    {
        if (Clock.IsHeld || Clock.Scale == 0)
            options.ignoreTimeScale = true;
        return options;
    }

    /// <summary>The first movement of several carries the word that all is done.</summary>
    static Action? Take(ref Action? ended)
    {
        var taken = ended;
        ended = null;
        return taken;
    }

    static void Keep(List<Tween> tweens, Tween? started)
    {
        if (started is null)
            return;
        // Windows that are only hidden never finish the old ones.
        tweens.RemoveAll(static tween => !tween.IsRunning);
        tweens.Add(started);
    }

    static void Finish(List<Tween> tweens)
    {
        // Their last words may open or close it again, and so fill the list anew.
        Tween[] running = [.. tweens];
        tweens.Clear();
        foreach (var tween in running)
            tween.Complete();
    }
}
