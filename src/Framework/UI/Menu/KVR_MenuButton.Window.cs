using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

public sealed partial class KVR_MenuButton
{
    const float MoveSeconds = 0.3f;
    KVR_UIElement? _SpawnedWindow;
    bool isWindowWanted;
    bool isWindowComing;

    /// <summary>The scene has heard of the end of this window; its closing still runs.</summary>
    bool isEndTold;

    public void ButtonClicked()
    {
        if (isLocked)
        {
            lockedIcon.OrNull()?.Unlock(false);
            SayHowFar();
            return;
        }
        OnMenuClickEvent.Raise();
        OnMenuButtonClicked.RaiseEach(heard => heard(this, _buttonName));
    }

    void SayHowFar()
    {
        var left = NumberText.Of(LevelsUntilUnlock);
        KVR_UIManager
            .Instance.OrNull()
            ?.SpawnDefaultTextbox(
                "Menu_Remaining",
                2,
                localizationData: new(
                    defaultValue: $"{left} Chapters Remaining!",
                    valueDict: LockWords.Of(_buttonName, unlockLevel, LevelsUntilUnlock)
                )
            );
    }

    /// <summary>Somebody tapped a button of the bar: this one opens, or makes room for the other.</summary>
    public void CheckButton(KVR_MenuButton button, string name)
    {
        if (DisableAnimations || isLocked)
            return;
        if (button == this && !isOpened)
            OpenMenu();
        else if (button != this && isOpened)
            CloseMenu();
    }

    void OpenMenu()
    {
        SetNotification(false);
        if (SpawnThisPrefab.IsSet)
            ShowWindow();
        else
            DebugKVR.LogWarning(
                $"[{_buttonName}] SpawnThisPrefab is not assigned! Cannot spawn window.",
                Category
            );
        if (Haptic)
            KVR_HapticManager.Instance.OrNull()?.HapticPresets((int)HapticType.Light);
        Raise(YOffsetAnimDistance, ClickIconAnimScale, ClickIconMoveY);
        ButtonClickAudioEvent?.Play(Object);
        isOpened = true;
        MenuOpenedEvent.Raise();
    }

    void CloseMenu()
    {
        ShowClosed();
        if (!_SpawnedWindow.Alive())
            return;
        isEndTold = true;
        if (DestroyWhenClose)
            Here.Screens?.Destroy(_SpawnedWindow);
        else
            _SpawnedWindow.ForceClose();
    }

    /// <summary>The window has its own way out, too, and the first one may go by itself.</summary>
    void WindowClosed()
    {
        if (!isEndTold)
            ShowClosed();
        isEndTold = false;
    }

    void ShowClosed()
    {
        isOpened = isWindowWanted = false;
        Raise(0, 1, cacheYPosIcon);
        MenuClosedEvent.Raise();
    }

    void Raise(float marker, float iconScale, float icon)
    {
        if (Marker is { } mark)
            Tween.MoveLocalY(mark, marker, MoveSeconds).Ease(Ease.OutBack).RealTime();
        if (Icon is not { } image)
            return;
        Tween.Scale(image.Object, iconScale, MoveSeconds).Ease(Ease.OutBack).RealTime();
        Tween.MoveLocalY(image.Object, icon, MoveSeconds).Ease(Ease.OutBack).RealTime();
    }

    void ShowWindow()
    {
        isEndTold = false;
        if (_SpawnedWindow.Alive() && !_SpawnedWindow.IsOpen)
            _SpawnedWindow.ForceOpen();
        isWindowWanted = true;
        if (!_SpawnedWindow.Alive()) // also if the end of its closing has just taken it away
            MakeWindow();
    }

    void MakeWindow()
    {
        if (isWindowComing || Here.Screens is not { } screens)
            return;
        isWindowComing = true;
        screens.SpawnPopup(
            new(SpawnThisPrefab.Key, spawnLocation, default, Open: false),
            onUISpawned: WindowCame,
            onFailed: () => isWindowComing = false
        );
    }

    void WindowCame(KVR_UIElement window)
    {
        isWindowComing = false;
        _SpawnedWindow = window;
        window.PostCloseAction.Add(WindowClosed);
        // While it was loading the player may have left the page with this button, or gone on to another tab.
        if (isWindowWanted && !KVR_UIManager.IsOnScreen(Object))
            ShowClosed();
        if (isWindowWanted || closeDelay > 0)
            window.ForceOpen();
        if (closeDelay > 0)
            Tween.Call(closeDelay, window.ForceClose).Link(window);
        closeDelay = 0;
    }
}
