namespace quillmoor.support.runtime;

/// <summary>
/// Opens the window with one piece of news. The game's own news are terms of the word lists; what a server
/// sends is shown as it came.
/// </summary>
static class NewsWindow
{
    const string Category = "Support";

    /// <param name="template">The window.</param>
    /// <param name="list">Where the entry stands.</param>
    /// <param name="entry">What it shows.</param>
    /// <param name="onReady">It is on the screen, and counts as read.</param>
    /// <param name="onClose">Its cross was pressed.</param>
    /// <param name="where">Ends the error if the window can't show news.</param>
    /// <param name="asker">What he pressed; none: it comes by itself, in the menu.</param>
    public static void Open(
        AssetRef<Template> template,
        KVR_UpdatePopup list,
        KVR_UpdatePopupValues entry,
        Action? onReady = null,
        Action? onClose = null,
        string where = "",
        SceneObject? asker = null
    ) =>
        Here.Screens?.SpawnPopupWithAssetReference(
            new PopupInfo<AssetRef<Template>>(template, Asker: asker.OrNull() ?? Here.Screens.Page),
            new(
                [entry.Title, entry.Description],
                entry.UpdateImage is { } picture ? [picture] : null,
                [onClose]
            ),
            new(popup =>
            {
                if (popup.Get<KVR_UpdatePopupChecker>() is not { } checker)
                {
                    DebugKVR.LogError(
                        $"KVR_UpdatePopupChecker component missing on spawned popup{where}",
                        Category
                    );
                    return;
                }
                checker.UpdateIndex = list.Values!.IndexOf(entry);
                checker.CheckRewardExist(checker.UpdateIndex, list);
                onReady.Raise();
            }),
            localizationData: new(
                defaultValues: [TextBase.Escape(entry.Title), TextBase.Escape(entry.Description)]
            )
        );

    public static void Write(Text? label, string? termOrText)
    {
        var text = termOrText ?? "";
        if (
            label.Alive()
            && !KVR_UIManager.Localize(label, new(text, defaultValue: TextBase.Escape(text)), out var shown)
        )
            label.Text = shown;
    }
}
