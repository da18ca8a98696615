namespace quillmoor.uimanager.runtime;

public sealed partial class KVR_UIManager
{
    const string PopupTag = "Popup";

    public SceneEvent<SceneObject> PopupSpawnedEvent = new();

    /// <param name="info">What to show, and where.</param>
    /// <param name="content">Its texts are keys of the word lists when <paramref name="localizationData"/> is
    /// given.</param>
    /// <param name="actions">Called when it has come and when it has closed.</param>
    /// <param name="localizationData">Translates the texts.</param>
    public void SpawnPopupWithName(
        PopupInfo<string> info,
        PopupContent content = default,
        PopupActions actions = default,
        LocalizationData? localizationData = null
    ) => SpawnPopup(info, content, actions, null, localizationData);

    /// <inheritdoc cref="SpawnPopupWithName"/>
    /// <param name="onUISpawned">Gets the window before anything is written into it.</param>
    public void SpawnPopupWithAssetReference(
        PopupInfo<AssetRef<Template>> info,
        PopupContent content = default,
        PopupActions actions = default,
        Action<KVR_UIElement>? onUISpawned = null,
        LocalizationData? localizationData = null
    ) =>
        SpawnPopup(
            new(info.Template.Key, info.Parent, info.LocalPosition, info.Open, info.Asker),
            content,
            actions,
            onUISpawned,
            localizationData
        );

    /// <summary>
    /// The window comes in a later frame, or at once if one like it was shown before. It doesn't if by then
    /// <paramref name="isWanted"/> says no, or if it can't be loaded, as <paramref name="onBroken"/> tells.
    /// </summary>
    public void SpawnPopupWithAssetReference(
        AssetRef<Template> popupRef,
        SceneObject? uiParent,
        Action<KVR_UIElement>? onSpawned,
        Action? onClosed = null,
        bool open = true,
        SceneObject? asker = null,
        Func<bool>? isWanted = null,
        Action? onBroken = null
    ) =>
        SpawnPopup(
            new(popupRef.Key, uiParent, default, open, asker),
            default,
            new(null, onClosed),
            onSpawned,
            isWanted: isWanted,
            onBroken: onBroken
        );

    internal void SpawnPopup(
        PopupInfo<string> info,
        PopupContent content = default,
        PopupActions actions = default,
        Action<KVR_UIElement>? onUISpawned = null,
        LocalizationData? localizationData = null,
        Action? onFailed = null,
        Func<bool>? isWanted = null,
        Action? onBroken = null
    )
    {
        Initialize();
        Spawn(
            info.Template,
            info.Parent,
            Fill,
            PopupTag,
            info.Open,
            actions.Spawned,
            actions.Closed,
            onFailed,
            info.Asker,
            isWanted,
            onBroken
        );

        void Fill(KVR_UIElement ui)
        {
            // What stands in a row has its place from there, and what fills its parent lies right already.
            if (ui.resetPosition && !ui.snapToParent || info.LocalPosition != default)
                ui.Object.LocalPosition = info.LocalPosition;
            onUISpawned.Raise(ui);
            ui.SetButtons(content.Buttons).SetSprites(content.Sprites);
            if (localizationData is null)
                ui.SetTexts(content.Texts);
            else
                ui.SetTextsAndLocalize(content.Texts, localizationData);
            PopupSpawnedEvent.Raise(ui.Object);
        }
    }

    /// <summary>From a template at hand: there when the call returns.</summary>
    public KVR_UIElement SpawnPopupWithPrefab(
        PopupInfo<SceneObject> info,
        PopupContent content = default,
        Action? onClosed = null
    )
    {
        Initialize();
        var ui = Spawn(
            info.Template,
            info.Parent.OrNull() ?? defaultPopupParent.OrNull(),
            PopupTag,
            info.Open
        );
        if (onClosed is not null)
            ui.PostCloseAction.Add(onClosed);
        ui.Object.LocalPosition = info.LocalPosition;
        ui.SetButtons(content.Buttons).SetTexts(content.Texts).SetSprites(content.Sprites);
        PopupSpawnedEvent.Raise(ui.Object);
        return ui;
    }

    /// <summary>The open window, or null if there is no such template.</summary>
    public async Task<KVR_UIElement?> SpawnPopup(string popupName)
    {
        Initialize();
        var made = await Assets.InstantiateAsync(popupName, defaultPopupParent.OrNull());
        return made.OrNull()?.Get<KVR_UIElement>() is { } ui
            ? SetupUI(ui, popupName, PopupTag, open: true)
            : null;
    }
}
