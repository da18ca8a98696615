namespace quillmoor.uimanager.runtime;

/// <summary>What to show, where, and whether open at once.</summary>
/// <typeparam name="T">A template's name, a reference to it, or the template itself.</typeparam>
/// <param name="Asker">
/// What he pressed for it, or the page that it belongs to. If that has left the screen before the window has
/// loaded, he has gone on to something else, and it doesn't come.
/// </param>
public readonly record struct PopupInfo<T>(
    T Template,
    SceneObject? Parent = null,
    Vector3 LocalPosition = default,
    bool Open = true,
    SceneObject? Asker = null
);

/// <summary>What goes into a window's labels, images and buttons, by number.</summary>
public readonly record struct PopupContent(
    IReadOnlyList<string>? Texts = null,
    IReadOnlyList<Sprite>? Sprites = null,
    IReadOnlyList<Action?>? Buttons = null
)
{
    public static implicit operator PopupContent(List<string> texts) => new(texts);

    public static implicit operator PopupContent(List<Sprite> sprites) => new(null, sprites);

    public static implicit operator PopupContent(List<Action?> buttons) => new(null, null, buttons);
}

/// <summary>The lists of parts of one element.</summary>
public readonly record struct UIContent(
    List<Text> Texts,
    List<Image> Images,
    List<Button> Buttons,
    List<Button> CloseButtons,
    List<SceneObject> GameObjects,
    List<SceneObject> Transforms,
    List<Sprite> Sprites,
    List<Slider> Sliders
);

/// <summary>Called when a window has come and when it has closed.</summary>
public readonly record struct PopupActions(Action<SceneObject>? Spawned = null, Action? Closed = null);
