using quillmoor.uimanager.runtime;

namespace Duskline.Framework;

/// <summary>From the desktop to the main menu.</summary>
public sealed partial class KVR_GameScreenManager
{
    /// <summary>Seconds after which the game goes on although a package, or the menu, is still not ready.</summary>
    const float LongestWaitForPackages = 30;
    bool isMenuWanted;

    /// <summary>Covers the scene until the player has agreed and everything is ready.</summary>
    public void SpawnStartScreen() => Run(StartSequenceRoutine());

    public IEnumerator<Wait> StartSequenceRoutine()
    {
        bool isEditorMode = Hub?.GameSettingsManager is { EditorMode: true };
        if (isEditorMode || !enableStartScreen)
        {
            Say($"Skipping Start Screen. EditorMode: {isEditorMode}, Enabled: {enableStartScreen}");
            OnStartScreenFinished.Raise();
            yield break;
        }
        Say("StartSequenceRoutine Started. Loading prefab...");
        if (Assets.Load<Template>(startScreenResourcePath) is not { } template)
        {
            DebugKVR.LogError(
                $"Start Screen prefab not found at Resources path: {startScreenResourcePath}",
                Category
            );
            OnStartScreenFinished.Raise();
            yield break;
        }
        // Kept here too: a second sequence has a screen of its own, and each takes away its own.
        var shown = World.Clone(template.Root, ScreenParent);
        (shown.LocalPosition, shown.LocalScale) = (Vector3.Zero, Vector3.One);
        var screen = currentStartScreen = shown.Get<KVR_UIElement>();
        if (!screen.Alive())
            DebugKVR.LogWarning("Start Screen prefab is missing KVR_UIElement component!", Category);
        var bar = screen.OrNull()?.sliders.FirstOrDefault();
        Write(screen, 2, "v" + App.Version);
        ShowProgress(screen, 0);
        bar.OrNull()?.Object.SetActive(false);

        Say($"Waiting for Policy Acceptance... (Current isPolicyAccepted={isPolicyAccepted})");
        yield return Wait.Until(() => isPolicyAccepted);
        if (screen.Alive())
            screen.gameObjects.FirstOrDefault().OrNull()?.SetActive(true);
        Say("Policy Accepted. Starting Loading Phase...");
        yield return Wait.Seconds(startScreenDelayLoad);

        if (bar.Alive())
            bar.Object.SetActive(true);
        else
            DebugKVR.LogWarning("Start Screen slider not found at index 0!", Category);
        yield return Wait.For(FillBar(screen, startScreenLoadingDuration));
        ShowProgress(screen, 1);
        Say("Loading Bar Completed.");
        yield return Wait.Seconds(startScreenDelayAfterComplete);

        Say("Waiting for All Packages Initialization...");
        float waited = 0;
        while (waited <= LongestWaitForPackages && Hub is not { IsAllPackagesInitialized: true })
        {
            waited += Clock.Delta;
            yield return Wait.Frame;
        }
        if (waited > LongestWaitForPackages)
            DebugKVR.LogError(
                "Timed out waiting for Packages Initialization! Proceeding anyway...",
                Category
            );
        else
            Say("All Packages Initialized.");
        for (; waited <= LongestWaitForPackages && IsMenuComing; waited += Clock.Delta)
            yield return Wait.Frame;
        yield return Wait.For(LiftAway(shown));
        if (currentStartScreen == screen)
            currentStartScreen = null;
        Say("Start Screen Sequence Finished");
        OnStartScreenFinished.Raise();
    }

    /// <summary>Without it and its open page he would see the street alone, and nothing to press.</summary>
    bool IsMenuComing =>
        isMenuWanted
        && !(currentMainMenu.Alive() && KVR_MainMenuButtonsController.Instance.OrNull() is not { IsPageComing: true });

    /// <summary>As loading screens go.</summary>
    IEnumerator<Wait> LiftAway(SceneObject screen)
    {
        if (screen.OrNull()?.Get<Rect>() is { } panel)
        {
            var slide = Tween.MoveAnchored(panel, new(0, Screen.Height), transitionDuration).Ease(_AnimEasy).RealTime();
            yield return Wait.Until(() => !slide.IsRunning);
        }
        World.Destroy(screen);
    }

    /// <summary>The player has answered how his data may be used.</summary>
    public void AcceptPolicy()
    {
        isPolicyAccepted = true;
        if (SpawnInAfterPolicyAccept)
            Tween.Call(DelayMainMenuDuration, () => SpawnMainMenu(null)).RealTime().Link(this);
        Say("Policy Accepted");
    }

    public void SpawnMainMenu(Action<KVR_UIElement>? onSpawned)
    {
        if (!mainMenuPrefab.IsSet)
        {
            DebugKVR.LogWarning("Main Menu Prefab is not assigned!", Category);
            return;
        }
        isMenuWanted = true;
        Here.Screens?.SpawnPopupWithAssetReference(
            mainMenuPrefab,
            ScreenParent,
            menu =>
            {
                currentMainMenu = menu;
                onSpawned.Raise(menu);
                Say("Main Menu spawned and cached.");
            }
        );
    }

    // For whoever works on the start screen.

    public void DebugSpawnStartScreenForTesting()
    {
        if (currentStartScreen.Alive())
        {
            World.Destroy(currentStartScreen.Object);
            Say(
                "Debug StartScreen spawn: destroyed existing StartScreen instance (Only for testing UI)."
            );
        }
        currentStartScreen = null;
        isPolicyAccepted = false;
        SpawnStartScreen();
        Say("Debug StartScreen spawn triggered (Only for testing UI).");
    }

    public void DebugCloseStartScreenForTesting()
    {
        if (!currentStartScreen.Alive())
        {
            Say("Debug StartScreen close: no active StartScreen found (Only for testing UI).");
            return;
        }
        World.Destroy(currentStartScreen.Object);
        currentStartScreen = null;
        Say("Debug StartScreen close triggered (Only for testing UI).");
    }
}
