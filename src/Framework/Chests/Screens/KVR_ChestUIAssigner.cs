namespace quillmoor.chestsytem.runtime;

/// <summary>The parts of a chest screen. Code reaches them by their number in these lists.</summary>
public sealed class KVR_ChestUIAssigner : Component
{
    public List<SceneObject> _Objects = [];
    public List<SceneObject> _Objects2 = [];
    public List<SceneObject> _Objects3 = [];
    public List<Image> _Images = [];
    public List<Image> _Images2 = [];
    public List<Sprite> _Sprites = [];
    public List<SceneObject> _Transforms = [];
    public List<SceneObject> _Transforms2 = [];
    public List<Button> _Buttons = [];
    public List<Button> _Buttons2 = [];
    public List<Text> _Texts = [];
    public List<Color> _Colors = [];
    public List<RawImage> _RawImages = [];
    public List<TweenPlayer> _TweenAnimations = [];
    public List<KVR_ChestUIAssigner> _UIAssigners = [];
    public List<KVR_ChestContentUI> _ChestContentUIs = [];
    public List<Slider> _Sliders = [];
}

/// <summary>Templates may leave out any part: what is missing is skipped.</summary>
static class ChestParts
{
    /// <summary>What a list holds at this number; null if nothing, or if it is gone.</summary>
    [LiveOrNull]
    public static T? At<T>(this List<T> list, int number)
        where T : EngineObject => list.ElementAtOrDefault(number).OrNull();

    public static void Show(this List<SceneObject> list, int number, bool visible) =>
        list.At(number)?.SetActive(visible);
}
