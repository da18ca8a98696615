using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

// Buttons that should be equally large share a size by its name.
public sealed partial class KVR_UIButton
{
    const string Category = "UI Manager";
    const string NoTemplate = "None";

    /// <summary>One of the button sizes that the screens' settings list.</summary>
    public string selectedTemplateName = NoTemplate;

    public static string[] GetTemplateNames() =>
        KVR_UIManagerConfig.Instance?.GetTemplateNames() ?? [NoTemplate];

    public string GetSelectedTemplateName() => selectedTemplateName;

    public void SetTemplateByName(string templateName) => selectedTemplateName = templateName;

    public void ValidateAndApplyTemplate()
    {
        if (ValidateTemplateSelection())
            ApplyButtonSizeTemplate();
    }

    /// <summary>The log says what is wrong with the chosen size.</summary>
    public bool ValidateTemplateSelection()
    {
        var problem =
            KVR_UIManagerConfig.Instance is not { } config
                ? "KVR_UIManagerConfig not found. Please ensure it's properly set up."
            : config.GetButtonSizeTemplate(selectedTemplateName) is not { } template
                ? $"Button size template '{selectedTemplateName}' not found in config."
            : !template.IsValid && !template.IsNone
                ? $"Button size template '{selectedTemplateName}' has invalid dimensions."
            : null;
        if (problem is not null)
            DebugKVR.LogWarning(problem, Category, this);
        return problem is null;
    }

    /// <summary>"None" leaves the button as large as it is.</summary>
    public void ApplyButtonSizeTemplate()
    {
        if (
            KVR_UIManagerConfig.Instance?.GetButtonSizeTemplate(selectedTemplateName)
                is { IsValid: true } size
            && (buttonRect.OrNull() ?? Get<Rect>()).OrNull() is { } rect
        )
            rect.Size = new(size.width, size.height);
    }
}
