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

    /// <summary>No more than this at once; pooled ones don't count.</summary>
    public int maxTextBoxLimit = 5;

    /// <summary>Keeps boxes and shows them again, in place of making a new one each time.</summary>
    public bool poolTextBoxes;

    [AssetKey(typeof(Template))]
    public List<string> textBoxNames = [];

    /// <summary>For each name.</summary>
    public int textBoxPoolSize = 5;

    /// <summary>Makes one more when all are in use.</summary>
    public bool expandPoolSize;
    public SceneEvent<SceneObject> TextBoxSpawnedEvent = new();

    [State]
    public int currentTextBoxCount;
    readonly List<KVR_UIElement> textBoxPool = [];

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

    /// <summary>With a second, smaller text below.</summary>
    public void SpawnDefaultTextbox(
        List<string> keys,
        float time,
        SceneObject? parent = null,
        LocalizationData? localizationData = null,
        Action<KVR_UIElement>? onSpawned = null
    ) => SpawnTextboxWithName(new(defaultTextBox2TextsName, parent), new(keys), time, localizationData, onSpawned);

    /// <summary>Shows a box for so many real seconds.</summary>
    public void SpawnTextboxWithName(
        PopupInfo<string> info,
        PopupContent content = default,
        float time = 0,
        LocalizationData? localizationData = null,
        Action<KVR_UIElement>? onSpawned = null
    )
    {
        Initialize();
        var parent = info.Parent.OrNull() ?? defaultTextBoxParent.OrNull();
        if (poolTextBoxes && FreeTextBox(info.Template) is { } free)
        {
            free.Object.LocalPosition = info.LocalPosition;
            free.ForceOpen();
            Show(free);
        }
        else if (poolTextBoxes && expandPoolSize)
            Spawn(info.Template, defaultTextBoxParent, box => Show(Pool(box)), TextBoxTag);
        else if (poolTextBoxes || currentTextBoxCount >= maxTextBoxLimit)
            Log.Warning("Max TextBox limit reached", this);
        else
        {
            currentTextBoxCount++;
            Spawn(info.Template, parent, ShowOnce, TextBoxTag, info.Open, onFailed: () => currentTextBoxCount--);
        }

        void ShowOnce(KVR_UIElement box)
        {
            box.Object.LocalPosition = info.LocalPosition;
            box.PostCloseAction.Add(() => currentTextBoxCount--);
            Show(box);
        }

        void Show(KVR_UIElement box)
        {
            if (localizationData is null)
                box.SetTexts(content.Texts);
            else
                box.SetTextsAndLocalize(content.Texts, localizationData);
            box.SetSprites(content.Sprites);
            if (poolTextBoxes)
                box.CloseTimer(time);
            else
                box.DestroyTimer(time);
            TextBoxSpawnedEvent.Raise(box.Object);
            onSpawned?.Invoke(box);
        }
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

    KVR_UIElement Pool(KVR_UIElement box)
    {
        box.closeAction = KVR_UIElement.CloseAction.Disable; // or its first close would be its last
        textBoxPool.Add(box);
        return box;
    }

    void FillTextBoxPool()
    {
        foreach (var name in textBoxNames)
            for (var i = 0; i < textBoxPoolSize; i++)
                Spawn(name, defaultTextBoxParent, box => Pool(box), TextBoxTag, open: false);
    }
}
