using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

public sealed partial class KVR_UIManager
{
    const string TextBoxTag = "TextBox";

    public SceneObject? defaultTextBoxParent;

    [AssetKey(typeof(Template))]
    public string defaultTextBoxName = "DefaultTextBox";

    [AssetKey(typeof(Template))]
    public string defaultTextBox2TextsName = "DefaultTextBox2Texts";

    /// <summary>No more than this at once; kept ones are limited by their pool.</summary>
    public int maxTextBoxLimit = 5;

    /// <summary>Keeps boxes and shows them again, in place of making a new one each time.</summary>
    public bool poolTextBoxes;

    [AssetKey(typeof(Template))]
    public List<string> textBoxNames = [];

    /// <summary>Kept ones made from templates at hand; then the names are not looked at.</summary>
    public List<Template> textBoxPrefabs = [];

    /// <summary>For each template.</summary>
    public int textBoxPoolSize = 5;

    /// <summary>Makes one more when all are in use.</summary>
    public bool expandPoolSize;
    public SceneEvent<SceneObject> TextBoxSpawnedEvent = new();

    [State]
    public int currentTextBoxCount;
    readonly List<KVR_UIElement> textBoxPool = [];

    /// <summary>Those that will be closed for good.</summary>
    readonly HashSet<KVR_UIElement> countedTextBoxes = [];

    /// <summary>A short notice; a text that no word list has is shown as it stands.</summary>
    public void SpawnDefaultTextbox(
        string textOrKey,
        float time,
        SceneObject? parent = null,
        LocalizationData? localizationData = null,
        Action<KVR_UIElement>? onSpawned = null
    ) =>
        SpawnTextboxWithName(
            new(defaultTextBoxName, parent),
            new([textOrKey]),
            time,
            localizationData ?? new(defaultValue: textOrKey),
            onSpawned
        );

    /// <summary>With words of a package; nothing while the game has no languages.</summary>
    public void SpawnDefaultTextbox(LocalizationInfo words, float time)
    {
        if (KVR_LocalizationManager.Instance.OrNull() is { } languages)
            SpawnDefaultTextbox(
                words.Key,
                time,
                localizationData: new(
                    localizationSource: languages.LocalizationSource,
                    defaultValue: words.DefaultValue
                )
            );
    }

    /// <summary>With a second, smaller text below.</summary>
    public void SpawnDefaultTextbox(
        List<string> keys,
        float time,
        SceneObject? parent = null,
        LocalizationData? localizationData = null,
        Action<KVR_UIElement>? onSpawned = null
    ) =>
        SpawnTextboxWithName(
            new(defaultTextBox2TextsName, parent),
            new(keys),
            time,
            localizationData ?? new(defaultValues: keys),
            onSpawned
        );

    /// <summary>Shows a box for so many real seconds.</summary>
    public void SpawnTextboxWithName(
        PopupInfo<string> info,
        PopupContent content = default,
        float time = 0,
        LocalizationData? localizationData = null,
        Action<KVR_UIElement>? onSpawned = null
    ) =>
        ShowTextBox(
            info,
            (parent, open, made) =>
                Spawn(info.Template, parent, made, TextBoxTag, open, onFailed: () => currentTextBoxCount--),
            box =>
            {
                if (localizationData is null)
                    box.SetTexts(content.Texts);
                else
                    box.SetTextsAndLocalize(content.Texts, localizationData);
                box.SetSprites(content.Sprites);
            },
            time,
            onSpawned
        );

    /// <summary>The same from a template at hand: there when the call returns.</summary>
    public void SpawnTextboxWithPrefab(
        PopupInfo<SceneObject> info,
        PopupContent content = default,
        float time = 0
    ) =>
        ShowTextBox(
            new(info.Template.Name, info.Parent, info.LocalPosition, info.Open),
            (parent, open, made) => made(Spawn(info.Template, parent, TextBoxTag, open)),
            box => box.SetTexts(content.Texts).SetSprites(content.Sprites),
            time,
            null
        );

    void ShowTextBox(
        PopupInfo<string> info,
        Action<SceneObject?, bool, Action<KVR_UIElement>> make,
        Action<KVR_UIElement> fill,
        float time,
        Action<KVR_UIElement>? onSpawned
    )
    {
        Initialize();
        if (poolTextBoxes && FreeTextBox(info.Template) is { } free)
        {
            free.Object.LocalPosition = info.LocalPosition;
            free.ForceOpen();
            Show(free);
        }
        else if (poolTextBoxes ? !expandPoolSize : currentTextBoxCount >= maxTextBoxLimit)
            Log.Warning("Max TextBox limit reached", this);
        else
        {
            currentTextBoxCount++;
            if (poolTextBoxes)
                make(defaultTextBoxParent, true, Keep);
            else
                make(info.Parent.OrNull() ?? defaultTextBoxParent.OrNull(), info.Open, ShowOnce);
        }

        void Keep(KVR_UIElement box)
        {
            currentTextBoxCount--; // counted only while it was on its way
            Show(SetupPooledTextBox(box));
        }

        void ShowOnce(KVR_UIElement box)
        {
            box.Object.LocalPosition = info.LocalPosition;
            countedTextBoxes.Add(box);
            box.PostCloseAction.Add(() => ForgetTextBox(box));
            Show(box);
        }

        void Show(KVR_UIElement box)
        {
            fill(box);
            if (poolTextBoxes)
                box.CloseTimer(time);
            else
                box.DestroyTimer(time);
            TextBoxSpawnedEvent.Raise(box.Object);
            onSpawned.Raise(box);
        }
    }

    /// <summary>It makes room for another, also when it went with the window it hung on.</summary>
    void ForgetTextBox(KVR_UIElement box)
    {
        if (countedTextBoxes.Remove(box))
            currentTextBoxCount--;
    }

    [LiveOrNull]
    KVR_UIElement? FreeTextBox(string template)
    {
        // Boxes bear their template's name, which is the last part of its key.
        var name = template[(template.LastIndexOf('/') + 1)..];
        foreach (var box in textBoxPool)
            if (box.Alive() && !box.Object.Active && box.Object.Name == name)
                return box;
        return null;
    }

    KVR_UIElement SetupPooledTextBox(KVR_UIElement box)
    {
        box.closeAction = KVR_UIElement.CloseAction.Disable; // or its first close would be its last
        textBoxPool.Add(box);
        return box;
    }

    void FillTextBoxPool()
    {
        for (var i = 0; i < textBoxPoolSize; i++)
            if (textBoxPrefabs.Count > 0)
                HandleTextBoxPoolWithPrefabs();
            else
                HandleTextBoxPoolWitNames();
    }

    void HandleTextBoxPoolWithPrefabs()
    {
        foreach (var template in textBoxPrefabs)
            SetupPooledTextBox(Spawn(template.Root, defaultTextBoxParent, TextBoxTag, open: false));
    }

    void HandleTextBoxPoolWitNames()
    {
        foreach (var name in textBoxNames)
            Spawn(name, defaultTextBoxParent, box => SetupPooledTextBox(box), TextBoxTag, open: false);
    }
}
