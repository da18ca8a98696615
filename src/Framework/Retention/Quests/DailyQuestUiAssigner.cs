namespace quillmoor.dailyquest.runtime;

/// <summary>The parts of a quest or a prize. Code reaches them by their number in these lists.</summary>
public sealed class DailyQuestUiAssigner : Component
{
    public List<Text> _Texts = [];
    public List<Image> _Images = [];
    public List<SceneObject> _Objects = [];
    public List<SceneObject> _Transforms = [];
    public List<Button> _Buttons = [];
    public List<Slider> _Sliders = [];
}

/// <summary>A picture for a reward or a quest.</summary>
public sealed class DQ_RewardIcon
{
    public string Name = "";
    public Sprite? Sprite;

    /// <summary>Beside a quest; elsewhere the picture takes the colour of its place.</summary>
    public Color Color = Color.White;
}
