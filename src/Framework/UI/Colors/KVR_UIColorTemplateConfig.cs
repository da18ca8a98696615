using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>
/// The colours of marked parts of the screens, by what they mean; a few sets to choose from.
/// </summary>
public sealed partial class KVR_UIColorTemplateConfig : KVR_Config
{
    public sealed class TemplateDefinition
    {
        public string displayName = "Template";
        public string templateKey = "";

        /// <summary>One for each slot.</summary>
        public List<Color> colors = [];

        /// <summary>Colours written as people write them; too few begin again.</summary>
        public static TemplateDefinition Create(string name, IReadOnlyList<string> hexColors, int slots)
        {
            if (hexColors.Count == 0)
                hexColors = ["FFFFFF"];
            var made = new TemplateDefinition
            {
                displayName = name,
                templateKey = Guid.NewGuid().ToString("N"),
            };
            for (var i = 0; i < Math.Max(1, slots); i++)
                made.colors.Add(ColorFromHex(hexColors[i % hexColors.Count]));
            return made;
        }

        /// <summary>Nothing happens unless it has both places.</summary>
        public void ReorderColor(int oldIndex, int newIndex) => Move(colors, oldIndex, newIndex);

        public bool TryGetColor(int index, out Color color)
        {
            var known = index >= 0 && index < colors.Count;
            color = known ? colors[index] : Color.White;
            return known;
        }
    }

    public List<TemplateDefinition> templates = [];

    /// <summary>What the colours mean, in their order.</summary>
    public List<string> slotNames = [];
    public string activeTemplateKey = "";

    public static KVR_UIColorTemplateConfig? Instance => Instance<KVR_UIColorTemplateConfig>();

    public IReadOnlyList<TemplateDefinition> Templates => templates;
    public IReadOnlyList<string> SlotNames => slotNames;
    public int ColorSlotCount => slotNames.Count;

    public string ActiveTemplateKey
    {
        get => ActiveTemplate?.templateKey ?? "";
        set => activeTemplateKey = value;
    }

    /// <summary>The chosen one, else the first.</summary>
    public TemplateDefinition? ActiveTemplate =>
        templates.Find(template => template.templateKey == activeTemplateKey) ?? templates.FirstOrDefault();

    /// <summary>Whether that changed anything.</summary>
    public bool TrySetActiveTemplate(string templateKey)
    {
        if (
            templateKey == ActiveTemplateKey
            || !templates.Exists(t => t.templateKey == templateKey)
        )
            return false;
        activeTemplateKey = templateKey;
        return true;
    }

    /// <summary>Moves a slot to another place and takes its colour along in every set.</summary>
    public void ReorderSlots(int oldIndex, int newIndex)
    {
        if (!Move(slotNames, oldIndex, newIndex))
            return;
        foreach (var template in templates)
            template.ReorderColor(oldIndex, newIndex);
        KVR_UIColorTemplateManager.NotifyTemplatesChanged();
    }

    static bool Move<T>(List<T> list, int from, int to)
    {
        if (from < 0 || to < 0 || from >= list.Count || to >= list.Count)
            return false;
        var moved = list[from];
        list.RemoveAt(from);
        list.Insert(to, moved);
        return true;
    }

    /// <summary>White if there is none.</summary>
    public bool TryGetColor(int index, out Color color)
    {
        color = Color.White;
        return ActiveTemplate?.TryGetColor(index, out color) ?? false;
    }
}
