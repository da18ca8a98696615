namespace quillmoor.loginmanager.runtime;

/// <summary>Does something with the copy in the cloud, and ends in one of the last two calls.</summary>
public delegate void CopyWork(Action onStart, Action onComplete, Action<string> onFailed);

/// <summary>
/// What the player reads while a copy of his progress travels, and how that ended. These windows outlive whoever
/// asked for them: what they tell about goes on, too.
/// </summary>
sealed class CopyNotices(AssetRef<Template> busy, AssetRef<Template> notice)
{
    const string Category = KVR_LoginUiProvider.LOG_CATEGORY;
    const int LongestReason = 200;

    KVR_UIElement? _currentLoadingPopup;

    /// <summary>Counts calls for the sign and ends of work: one that comes late stays only if still wanted.</summary>
    int loading;

    static void Fail(string line) => DebugKVR.LogError(line, Category);

    public void Save(CopyWork save) =>
        save(
            () => ShowLoading("LOGIN_UI_SAVING", "Saving..."),
            () =>
            {
                HideLoading();
                Here.Screens?.SpawnDefaultTextbox(
                    "LOGIN_UI_DATASAVED",
                    3,
                    localizationData: new(defaultValue: "Data saved successfully!")
                );
            },
            reason => End("Save process failed", "LOGIN_UI_SAVE_FAILED", "Failed to save data", reason)
        );

    /// <summary>Afterwards the only way is out: the game that runs still holds the old progress.</summary>
    public void Load(CopyWork load) =>
        load(
            () => ShowLoading("LOGIN_UI_LOADING_CLOUD_DATA", "Loading..."),
            () =>
            {
                HideLoading();
                ShowLoaded();
            },
            reason => End("Load process failed", "LOGIN_UI_LOAD_FAILED", "Failed to load data", reason)
        );

    public void Delete(CopyWork delete) =>
        delete(
            () => ShowLoading("LOGIN_UI_DELETING_CLOUD_DATA", "Deleting cloud data..."),
            HideLoading,
            reason =>
                End(
                    "Cloud data deletion failed",
                    "LOGIN_UI_DELETE_FAILED",
                    "Failed to delete cloud data",
                    reason
                )
        );

    void ShowLoading(string key, string otherwise)
    {
        HideLoading(); // of two at once the first one would stay
        int wanted = loading;
        Show(busy, "Failed to spawn loading popup", popup =>
        {
            _currentLoadingPopup = popup;
            Localize(popup.TextAt(AccountNoticeParts.Texts.Title), key, otherwise);
        }, isWanted: () => wanted == loading);
    }

    void HideLoading()
    {
        loading++;
        if (_currentLoadingPopup.Alive())
            World.Destroy(_currentLoadingPopup.Object);
        _currentLoadingPopup = null;
    }

    void ShowLoaded() => Show(notice, "Failed to spawn load success popup", popup =>
        {
            Localize(
                popup.TextAt(AccountNoticeParts.Texts.Title),
                "LOGIN_UI_LOADSUCCESSFULLY",
                "Load Successful"
            );
            Localize(
                popup.TextAt(AccountNoticeParts.Texts.Words),
                "LOGIN_UI_RELAUNCH",
                "Please relaunch the application"
            );
            popup.OnlyClick(AccountNoticeParts.Buttons.Yes, () =>
            {
                DebugKVR.Log("Quitting application after successful cloud load", Category);
                App.Quit();
            });
        });

    void End(string logged, string titleKey, string words, string reason)
    {
        HideLoading();
        // Another machine was faster: that question comes by itself, and nothing went wrong.
        if (reason == OtherCopy.Reason)
            return;
        Fail($"{logged}: {reason}");
        // A server may answer with a whole page, marks included.
        var cut = reason.Length > LongestReason ? reason[..LongestReason] + "…" : reason;
        Show(notice, "Failed to spawn error popup", popup =>
        {
            Localize(popup.TextAt(AccountNoticeParts.Texts.Title), titleKey, "Error");
            popup.SetText(AccountNoticeParts.Texts.Words, $"{words}: {TextBase.Escape(cut)}");
            popup.OnlyClick(AccountNoticeParts.Buttons.Yes, () => World.Destroy(popup.Object));
        });
    }

    /// <param name="window">Its template.</param>
    /// <param name="failed">For the log.</param>
    /// <param name="fill">Writes into it.</param>
    /// <param name="asker">A question is only for who still sees this when it comes.</param>
    /// <param name="isWanted">Asked once it has loaded.</param>
    public static void Show(
        AssetRef<Template> window,
        string failed,
        Action<KVR_UIElement> fill,
        SceneObject? asker = null,
        Func<bool>? isWanted = null
    )
    {
        if (!window.IsSet)
        {
            Fail($"{failed}: its template is not assigned");
            return;
        }
        Here.Screens?.SpawnPopup(
            new(window.Key, Asker: asker),
            onUISpawned: fill,
            isWanted: isWanted,
            onBroken: () => Fail(failed)
        );
    }

    public static void Localize(
        Text? label,
        string key,
        string otherwise,
        Dictionary<string, string>? values = null
    )
    {
        if (
            label.Alive()
            && !KVR_UIManager.Localize(
                label,
                new(key, defaultValue: otherwise, valueDict: values),
                out var text
            )
        )
            label.Text = text;
    }
}
