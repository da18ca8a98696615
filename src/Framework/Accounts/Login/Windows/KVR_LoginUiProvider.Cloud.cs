namespace quillmoor.loginmanager.runtime;

/// <summary>Saving, loading and deleting the copy in the cloud, each after a question.</summary>
public sealed partial class KVR_LoginUiProvider
{
    const int LongestReason = 200;

    KVR_UIElement? _currentLoadingPopup;

    /// <summary>Counts calls for the sign and ends of work: one that comes late stays only if still wanted.</summary>
    int loading;

    void SetupCloudSave()
    {
        if (_config is not { enableCloudSave: true } || _UIElement.OrNull() is not { } window)
            return;
        // Guests have no copy: the server refuses them.
        bool hasCopy = KVR_LoginManager.Present is { IsSignedIn: true, CurrentProvider: not Guest };
        window.Show(AccountParts.Objects.Cloud, hasCopy);
        if (!hasCopy)
            return;
        window.OnlyClick(AccountParts.Buttons.Load, AskToLoad);
        window.OnlyClick(AccountParts.Buttons.Save, AskToSave);
    }

    void AskToLogOut() =>
        Ask(
            ("LOGIN_UI_DELETE_ACCOUNT_TITLE", "Delete Account"),
            ("LOGIN_UI_DELETE_ACCOUNT_MESSAGE", "Are you sure you want to logout?"),
            "Failed to spawn confirmation popup",
            LogOut
        );

    void AskToLoad() =>
        Ask(
            ("LOGIN_UI_LOAD_DATA_TITLE", "Load Data"),
            ("LOGIN_UI_LOAD_DATA_MESSAGE", "Are you sure you want to load data from cloud?"),
            "Failed to spawn load confirmation popup",
            Load
        );

    void AskToSave() =>
        Ask(
            ("LOGIN_UI_LOAD_SAVE_TITLE", "Save Data"),
            ("LOGIN_UI_LOAD_SAVE_MESSAGE", "Are you sure you want to save data to cloud?"),
            "Failed to spawn save confirmation popup",
            Save
        );

    void Ask(
        (string Key, string Text) title,
        (string Key, string Text) words,
        string failed,
        Action confirmed
    ) => Show(confirmationPopupReference, failed, question =>
        {
            Localize(question.TextAt(AccountNoticeParts.Texts.Title), title.Key, title.Text);
            Localize(question.TextAt(AccountNoticeParts.Texts.Words), words.Key, words.Text);
            Localize(question.TextAt(AccountNoticeParts.Texts.YesLabel), "UI_Yes", "Yes");
            Localize(question.TextAt(AccountNoticeParts.Texts.NoLabel), "UI_No", "No");
            question.OnlyClick(AccountNoticeParts.Buttons.Yes, () =>
            {
                World.Destroy(question.Object);
                confirmed();
            });
        });

    void Save()
    {
        if (FindUser() is { } user)
            PlayerPrefsKVR.SaveDataForCloud(
                user,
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
    }

    void Load()
    {
        if (FindUser() is { } user)
            PlayerPrefsKVR.LoadDataFromCloud(
                user,
                () => ShowLoading("LOGIN_UI_LOADING_CLOUD_DATA", "Loading..."),
                () =>
                {
                    HideLoading();
                    ShowLoaded();
                },
                reason => End("Load process failed", "LOGIN_UI_LOAD_FAILED", "Failed to load data", reason)
            );
    }

    async void LogOut()
    {
        if (FindManager() is not { } manager)
            return;
        if (
            manager.IsSignedIn
            && manager.CurrentUserId != ""
            && manager.CurrentProvider != Guest
            && _config is { enableCloudSave: true }
        )
        {
            Say($"Deleting cloud save data for user: {manager.CurrentUserId}");
            // The request leaves with his token; the sign-out below takes that away.
            PlayerPrefsKVR.DeleteDataFromCloud(
                manager.CurrentUserId,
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
        }
        var result = await manager.SignOutAsync();
        if (result.IsSuccess)
        {
            Say("Successfully logged out from all providers");
            if (this.Alive())
                Refresh();
        }
        else
            Fail($"Failed to logout from all providers: {result.ErrorMessage}");
    }

    static string? FindUser()
    {
        if (FindManager() is not { } manager)
            return null;
        if (manager.IsSignedIn && manager.CurrentUserId != "")
            return manager.CurrentUserId;
        Fail(manager.IsSignedIn ? "User ID is null or empty" : "User is not signed in");
        return null;
    }

    // ---- Windows over this one. They outlive it: what they tell about goes on, too.

    void Show(AssetRef<Template> window, string failed, Action<KVR_UIElement> fill)
    {
        if (window.IsSet)
            Here.Screens?.SpawnPopup(new(window.Key), onUISpawned: fill, onFailed: () => Fail(failed));
        else
            Fail($"{failed}: its template is not assigned");
    }

    void ShowLoading(string key, string otherwise)
    {
        int wanted = ++loading;
        Show(LoadingPopupReference, "Failed to spawn loading popup", popup =>
        {
            if (wanted != loading)
            {
                World.Destroy(popup.Object);
                return;
            }
            _currentLoadingPopup = popup;
            Localize(popup.TextAt(AccountNoticeParts.Texts.Title), key, otherwise);
        });
    }

    void HideLoading()
    {
        loading++;
        if (_currentLoadingPopup.Alive())
            World.Destroy(_currentLoadingPopup.Object);
        _currentLoadingPopup = null;
    }

    void ShowLoaded() => Show(OneButtonPopupReference, "Failed to spawn load success popup", notice =>
        {
            Localize(
                notice.TextAt(AccountNoticeParts.Texts.Title),
                "LOGIN_UI_LOADSUCCESSFULLY",
                "Load Successful"
            );
            Localize(
                notice.TextAt(AccountNoticeParts.Texts.Words),
                "LOGIN_UI_RELAUNCH",
                "Please relaunch the application"
            );
            notice.OnlyClick(AccountNoticeParts.Buttons.Yes, () =>
            {
                Say("Quitting application after successful cloud load");
                App.Quit();
            });
        });

    void End(string logged, string titleKey, string words, string reason)
    {
        Fail($"{logged}: {reason}");
        HideLoading();
        // A server may answer with a whole page, marks included.
        var cut = reason.Length > LongestReason ? reason[..LongestReason] + "…" : reason;
        Show(OneButtonPopupReference, "Failed to spawn error popup", notice =>
        {
            Localize(notice.TextAt(AccountNoticeParts.Texts.Title), titleKey, "Error");
            notice.SetText(AccountNoticeParts.Texts.Words, $"{words}: {TextBase.Escape(cut)}");
            notice.OnlyClick(AccountNoticeParts.Buttons.Yes, () => World.Destroy(notice.Object));
        });
    }
}
