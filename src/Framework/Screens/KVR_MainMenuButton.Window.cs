using quillmoor.uimanager.runtime;

namespace Duskline.Framework;

/// <summary>What a tap does: this tab rises and shows its window, the open one sinks.</summary>
public sealed partial class KVR_MainMenuButton
{
    public KVR_UIElement? GetSpawnedWindow() => _SpawnedWindow;

    public void SelectDefaultMenu() => ButtonClicked();

    public void ButtonClicked()
    {
        if (!isLocked)
            OnMainMenuButtonClicked.RaiseEach(heard => heard(this, _buttonName));
        else if (comingSoon)
            ShowNotice("ComingSoon", new(defaultValue: "Coming Soon"));
        else
            ShowNotice(
                "Menu_Remaining",
                new(
                    defaultValue: $"{unlockLevel - _CurrentLevel} Chapters Remaining!",
                    valueDict: LockValues
                )
            );
    }

    static void ShowNotice(string key, LocalizationData words) =>
        Here.Screens?.SpawnDefaultTextbox(key, NoticeTime, localizationData: words);

    public void CheckButton(KVR_MainMenuButton mainMenuButton, string menuName)
    {
        if (DisableAnimations)
            return;
        if (mainMenuButton == this && !isOpened)
            OpenTab();
        else if (mainMenuButton != this && isOpened)
            CloseTab();
    }

    void OpenTab()
    {
        NotificationPipControl(false);
        // Before its window is asked for: one that comes at once would find the tab closed and go again.
        isOpened = true;
        if (SpawnThisPrefab.IsSet)
            SpawnUi(SpawnThisPrefab, spawnInWake: false);
        if (Haptic)
            KVR_HapticManager.Instance.OrNull()?.HapticPresets(0);
        MenuOpenedEvent.Raise();
        Move(YOffsetAnimDistance, ClickIconAnimScale, ClickIconMoveY);
        if (IAmDefaultButton && !SkipFirstClick)
            SkipFirstClick = true;
        else
            ButtonClickAudioEvent?.Play(Object);
    }

    void CloseTab()
    {
        ClearSpawnedWindow();
        isOpened = false;
        MenuClosedEvent.Raise();
        Move(0, unlockScale, cacheYPosIcon);
    }

    void Move(float bodyY, float iconScale, float iconY)
    {
        if (Body is { } body)
            Tween.MoveLocalY(body, bodyY, TweenTime).Ease(Ease.OutBack);
        if (Icon is not { } icon)
            return;
        Tween.Scale(icon.Object, iconScale, TweenTime).Ease(Ease.OutBack);
        Tween.MoveLocalY(icon.Object, iconY, TweenTime).Ease(Ease.OutBack);
    }

    public void SpawnUi(AssetRef<Template> assetReference, bool spawnInWake)
    {
        if (_SpawnedWindow.Alive())
        {
            _SpawnedWindow.Object.SetActive(true);
            _SpawnedWindow.ForceOpen();
            return;
        }
        if (isSpawning || Here.Screens is not { } manager)
            return;
        isSpawning = true;
        manager.SpawnPopup(
            new(assetReference.Key, spawnLocation, default, !(spawnInWake && closeDelay <= 0)),
            onUISpawned: window => WindowCame(window, spawnInWake),
            onFailed: () => isSpawning = false
        );
    }

    void WindowCame(KVR_UIElement window, bool spawnInWake)
    {
        _SpawnedWindow = window;
        isSpawning = false;
        if (!spawnInWake && !isOpened)
            ClearSpawnedWindow();
        else if (closeDelay > 0)
        {
            World.Host.Run(CloseLater(window, closeDelay));
            closeDelay = 0;
        }
    }

    IEnumerator<Wait> CloseLater(KVR_UIElement window, float seconds)
    {
        yield return Wait.Seconds(seconds);
        if (window.Alive() && !(this.Alive() && isOpened))
            window.ForceClose();
    }

    public void ClearSpawnedWindow()
    {
        if (_SpawnedWindow.OrNull() is not { } window)
            return;
        if (CacheSpawnedInAwake)
        {
            window.Object.SetActive(false);
            window.IsOpen = false;
        }
        else if (DestroyWhenClose)
        {
            Here.Screens?.Destroy(window);
            _SpawnedWindow = null;
        }
        else
            window.ForceClose();
    }
}
