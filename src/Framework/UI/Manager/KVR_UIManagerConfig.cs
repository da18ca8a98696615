using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>
/// What every screen shares: which one lies over which, sizes of buttons, looks of rewards.
/// </summary>
public sealed class KVR_UIManagerConfig : KVR_Config
{
    const string Category = "KVR_UIManagerConfig";

    public sealed class OrderTemplate
    {
        public string templateName = "";
        public int order;
    }

    public sealed class ButtonSizeTemplate
    {
        public string templateName = "";
        public float width;
        public float height;

        public bool IsNone => templateName == "" || Same(templateName, "None") || (width == 0 && height == 0);
        public bool IsValid => templateName != "" && width > 0 && height > 0;
    }

    public sealed class RewardData
    {
        public string RewardName = "";
        public Color BackgroundColor = new(1, 1, 1);
        public Sprite? Icon;
    }

    public List<RewardData> rewardDataList = [];

    /// <summary>In which money, tags and keys are drawn wherever they stand; other things have none.</summary>
    public static Color? ColorOf(string? thing) =>
        Instance?.rewardDataList.Find(look => look.RewardName == thing)?.BackgroundColor;

    public List<ButtonSizeTemplate> buttonSizeTemplates =
    [
        new() { templateName = "None" },
        new() { templateName = "Button01", width = 200, height = 80 },
        new() { templateName = "Button02", width = 160, height = 60 },
        new() { templateName = "Button03", width = 240, height = 100 },
        new() { templateName = "SquareSmall", width = 100, height = 100 },
        new() { templateName = "SquareMedium", width = 150, height = 150 },
        new() { templateName = "SquareLarge", width = 200, height = 200 },
    ];

    public List<OrderTemplate> orderTemplates =
    [
        new() { templateName = "Custom" },
        new() { templateName = "Default" },
        new() { templateName = "Gameplay", order = 10 },
        new() { templateName = "Popup", order = 50 },
        new() { templateName = "Popup-Priority01", order = 55 },
        new() { templateName = "Tutorial", order = 60 },
        new() { templateName = "Currency", order = 70 },
        new() { templateName = "Settings", order = 80 },
        new() { templateName = "SettingsPopup", order = 90 },
        new() { templateName = "SettingsPopup-Priority01", order = 101 },
        new() { templateName = "Loading", order = 200 },
    ];

    public static KVR_UIManagerConfig? Instance => Instance<KVR_UIManagerConfig>();

    static bool Same(string a, string b) => string.Equals(a, b, StringComparison.OrdinalIgnoreCase);

    public OrderTemplate? GetOrderTemplate(string templateName) =>
        orderTemplates.Find(template => Same(template.templateName, templateName));

    public OrderTemplate? GetOrderTemplate(int order) =>
        orderTemplates.Find(template => template.order == order);

    public string[] GetOrderTemplateNames() => [.. orderTemplates.Select(template => template.templateName)];

    /// <summary>Null if the name or the number is taken.</summary>
    public OrderTemplate? AddOrderTemplate(string templateName, int order)
    {
        if (GetOrderTemplate(templateName) is not null)
        {
            DebugKVR.LogWarning(
                $"Order template with name '{templateName}' already exists. Skipping addition.",
                Category
            );
            return null;
        }
        if (GetOrderTemplate(order) is not null)
        {
            DebugKVR.LogWarning(
                $"Order template with order '{order}' already exists. Skipping addition.",
                Category
            );
            return null;
        }
        var added = new OrderTemplate { templateName = templateName, order = order };
        orderTemplates.Add(added);
        return added;
    }

    public ButtonSizeTemplate? GetButtonSizeTemplate(string templateName) =>
        buttonSizeTemplates.Find(template => Same(template.templateName, templateName));

    public string[] GetTemplateNames() => [.. buttonSizeTemplates.Select(template => template.templateName)];
}
