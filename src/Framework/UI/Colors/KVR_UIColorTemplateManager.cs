using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>Answers which colour a slot has now.</summary>
public static class KVR_UIColorTemplateManager
{
    internal const string Category = "UIManager";

    /// <summary>Binders don't follow by themselves: apply their colour again.</summary>
    public static event Action? TemplatesChanged;

    [OnReset]
    static void Forget() => TemplatesChanged = null;

    [LoadHook(When.BeforeFirstScene)]
    static void InitializeColorTemplateSystem()
    {
        if (Config is { } config)
            DebugKVR.Log($"Color Template System initialized with {config.ColorSlotCount} slots", Category);
        else
            DebugKVR.LogError(
                "No Config/UIColorTemplateConfig: the colours of the screens will not work",
                Category
            );
    }

    public static KVR_UIColorTemplateConfig? Config => KVR_UIColorTemplateConfig.Instance;

    public static int ColorSlotCount => Config?.ColorSlotCount ?? 0;

    public static bool TryGetColor(int index, out Color color)
    {
        color = Color.White;
        if (Config is not { } config)
        {
            DebugKVR.LogError("Config is null, cannot get color. Colors will default to white.", Category);
            return false;
        }
        if (config.TryGetColor(index, out color))
            return true;
        DebugKVR.LogWarning(
            $"Failed to get color at index {index} (Template: {config.ActiveTemplate?.displayName}), "
                + "defaulting to white",
            Category
        );
        return false;
    }

    public static Color GetColorOrDefault(int index)
    {
        TryGetColor(index, out var color);
        return color;
    }

    public static void SetActiveTemplate(string templateKey)
    {
        if (Config?.TrySetActiveTemplate(templateKey) == true)
            NotifyTemplatesChanged();
    }

    /// <summary>The asset itself was changed: whoever shows its colours should look again.</summary>
    public static void RefreshConfig() => NotifyTemplatesChanged();

    public static void NotifyTemplatesChanged() => TemplatesChanged.Raise();
}
