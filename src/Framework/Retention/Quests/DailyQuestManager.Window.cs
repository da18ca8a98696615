namespace quillmoor.dailyquest.runtime;

/// <summary>The window of the day, and the button that leads to it.</summary>
public sealed partial class DailyQuestManager
{
    int CurrentLevel;
    KVR_UIElement? QuestWindowTemp;
    Text? TimerForDailyQuest;
    bool isWindowComing;

    bool IsLocked => LockButton && CurrentLevel < UnlockLevel;

    bool MayOpenWindow => !IsLocked && !IsCreatingQuest && !isWindowComing && !QuestWindowTemp.Alive();

    /// <summary>Opens the window of this manager from another button, too.</summary>
    public void SetDailyQuestButton(Button button)
    {
        dailyQuestButton = button;
        button.OnClick.Remove(CreateQuestWindow);
        button.OnClick.Add(CreateQuestWindow);
    }

    public void CheckUnlockLevel() => SetUnlockLevel(CurrentLevel);

    /// <summary>The player has reached a level: shows the button, or that it is still locked.</summary>
    public void SetUnlockLevel(int currentLevel)
    {
        CurrentLevel = currentLevel;
        if (UnlockLevel == 0 || DailyQuestButton.OrNull() is not { } link)
            return;
        var isOpen = currentLevel >= UnlockLevel;
        link.Button.OrNull()?.Object.SetActive(isOpen);
        if (!LockButton || link.LockedButton.OrNull() is not { } locked)
            return;
        locked.Object.SetActive(!isOpen);
        if (isOpen)
            return;
        locked.SetText(LockedButtonParts.Texts.Level, NumberText.Of(UnlockLevel));
        locked.OnlyClick(LockedButtonParts.Buttons.Whole, SayWhenUnlocked);
    }

    void SayWhenUnlocked()
    {
        var level = NumberText.Of(UnlockLevel);
        LockButtonClick.Raise(level);
        Here.Screens?.SpawnDefaultTextbox(
            "DQRemaining",
            2,
            localizationData: new(
                "DQRemaining",
                defaultValue: $"It will unlock level {level}",
                valueDict: new() { ["Value"] = level }
            )
        );
    }

    /// <summary>Nothing happens while it is locked, open already, or on its way.</summary>
    public void CreateQuestWindow()
    {
        if (!MayOpenWindow || Here.Screens is not { } screens)
            return;
        isWindowComing = true;
        screens.SpawnPopup(
            new(AR_QuestWindow.Key, QuestWindowParent),
            onUISpawned: WindowCame,
            onFailed: () => isWindowComing = false,
            // Whoever wanted to show it may have gone meanwhile.
            isWanted: () => !QuestWindowParent.Alive() || QuestWindowParent.Active
        );
    }

    /// <summary>The same; the window may be loaded before, so that it does not come late.</summary>
    public async Task CreateQuestWindowAsync()
    {
        if (!enhancedConfig.useAsyncOperations)
        {
            CreateQuestWindow();
            return;
        }
        if (!MayOpenWindow)
            return;
        Say("Starting async quest window creation");
        var template = Assets.LoadAsync(AR_QuestWindow);
        await template;
        if (!this.Alive())
            return;
        if (!template.Succeeded)
        {
            Complain($"Failed to load quest window asset: {template.Error}");
            return;
        }
        CreateQuestWindow();
        Say("Async quest window creation completed successfully");
    }

    void WindowCame(KVR_UIElement window)
    {
        isWindowComing = false;
        QuestWindowTemp = window;
        shownSecond = -1;
        TimerForDailyQuest = window.TextAt(QuestWindowParts.Texts.Left);
        window.Show(QuestWindowParts.Objects.Bar, Progress_Reward);
        window.OnlyClick(QuestWindowParts.Buttons.Close, CloseQuestWindow);
        window.OnlyClick(QuestWindowParts.Buttons.Next, OpenNext);
        window.OnlyClick(QuestWindowParts.Buttons.ClaimAll, () => ClaimAllCompletedQuests(out _));
        ProgressRewardUpdate();
        CreateQuest();
        CheckNotifications();
        Report(DailyQuestOpenEventName);
    }

    /// <summary>As its close button does.</summary>
    public void CloseQuestWindow()
    {
        if (QuestWindowTemp.OrNull() is not { } window)
            return;
        DestroyMultiplierWindow();
        if (_EnableAnalytics)
            KVR_Analytics
                .Instance.OrNull()
                ?.SendCustomEvent(
                    FormattableString.Invariant(
                        $"{DailyQuestGlobalEventName}:{DailyQuestCloseEventName}:Level_{CurrentLevel}"
                    )
                );
        window.ForceClose();
    }

    void OpenNext()
    {
        if (!OpenNextQuest.Alive() || QuestWindowTemp.OrNull() is not { } window)
            return;
        DestroyMultiplierWindow();
        OpenNextQuest.CreateQuestWindow();
        Report(DailyQuestCloseEventName);
        window.ForceClose();
    }
}
