namespace quillmoor.loginmanager.runtime;

/// <summary>Saving, loading and deleting the copy in the cloud, each after a question.</summary>
public sealed partial class KVR_LoginUiProvider
{
    CopyNotices Notices => field ??= new(LoadingPopupReference, OneButtonPopupReference);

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
    ) => CopyNotices.Show(confirmationPopupReference, failed, question =>
        {
            CopyNotices.Localize(question.TextAt(AccountNoticeParts.Texts.Title), title.Key, title.Text);
            CopyNotices.Localize(question.TextAt(AccountNoticeParts.Texts.Words), words.Key, words.Text);
            CopyNotices.Localize(question.TextAt(AccountNoticeParts.Texts.YesLabel), "UI_Yes", "Yes");
            CopyNotices.Localize(question.TextAt(AccountNoticeParts.Texts.NoLabel), "UI_No", "No");
            question.OnlyClick(AccountNoticeParts.Buttons.Yes, () =>
            {
                World.Destroy(question.Object);
                confirmed();
            });
        }, Object);

    void Save()
    {
        if (FindUser() is { } user)
            Notices.Save((start, done, failed) => PlayerPrefsKVR.SaveDataForCloud(user, start, done, failed));
    }

    void Load()
    {
        if (FindUser() is { } user)
            Notices.Load((start, done, failed) => PlayerPrefsKVR.LoadDataFromCloud(user, start, done, failed));
    }

    async void LogOut()
    {
        if (FindManager() is not { } manager)
            return;
        if (
            manager.IsSignedIn
            && manager.CurrentUserId is { Length: > 0 } user
            && manager.CurrentProvider != Guest
            && _config is { enableCloudSave: true }
        )
        {
            Say($"Deleting cloud save data for user: {user}");
            // The request leaves with his token; the sign-out below takes that away.
            Notices.Delete((start, done, failed) =>
                PlayerPrefsKVR.DeleteDataFromCloud(user, start, done, failed)
            );
        }
        var result = await manager.SignOutAsync();
        await manager.LeaveAccountsAsync();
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
        // He may have signed out while the question waited.
        if (FindManager() is not { } manager || manager.CurrentProvider == Guest)
            return null;
        if (manager.IsSignedIn && manager.CurrentUserId != "")
            return manager.CurrentUserId;
        Fail(manager.IsSignedIn ? "User ID is null or empty" : "User is not signed in");
        return null;
    }
}
