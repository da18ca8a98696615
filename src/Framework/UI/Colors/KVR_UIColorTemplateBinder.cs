using System.Globalization;
using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>
/// Paints what is drawn on its object in the colour of a slot, such as "Select" or "Button_Disabled".
/// </summary>
public sealed class KVR_UIColorTemplateBinder : Component
{
    const string DefaultSlotName = "Primary";

    public string colorSlot = DefaultSlotName;

    /// <summary>A half transparent picture stays so.</summary>
    public bool preserveAlpha = true;

    public string ColorSlot => colorSlot;

    /// <summary>The first slot stands in for one that doesn't exist.</summary>
    public int ColorIndex
    {
        get
        {
            var index = Find(colorSlot);
            if (index >= 0)
            {
                Rename(ColorSlotCatalog.GetOrCreateSlotName(index), index);
                return index;
            }
            DebugKVR.LogWarning(
                $"[{Object.Name}] Failed to resolve color slot '{colorSlot}'. "
                    + "This slot doesn't exist in the config. Using index 0 as fallback.",
                KVR_UIColorTemplateManager.Category,
                this
            );
            return 0;
        }
    }

    /// <summary>By its name or by its number; -1 if there is none.</summary>
    static int Find(string slot)
    {
        if (ColorSlotCatalog.TryGetIndex(slot, out var index))
            return index;
        var digits = slot.AsSpan().Trim();
        return
            int.TryParse(digits, NumberStyles.None, CultureInfo.InvariantCulture, out var number)
            && number < KVR_UIColorTemplateManager.ColorSlotCount
            ? number
            : -1;
    }

    /// <summary>From a number or another spelling to the name that the colours use.</summary>
    void Rename(string name, int index)
    {
        if (name == colorSlot)
            return;
        DebugKVR.Log(
            char.IsDigit(colorSlot[0])
                ? $"[{Object.Name}] Parsed numeric slot '{colorSlot}' as index {index}, "
                    + $"mapped to name '{name}'"
                : $"[{Object.Name}] Normalizing slot name from '{colorSlot}' to '{name}' (index {index})",
            KVR_UIColorTemplateManager.Category
        );
        colorSlot = name;
    }

    public void SetColorIndex(int index) =>
        SetColorSlot(ColorSlotCatalog.GetOrCreateSlotName(Math.Max(0, index)));

    /// <summary>An empty name means the first slot.</summary>
    public void SetColorSlot(string slotName)
    {
        var index = string.IsNullOrWhiteSpace(slotName) ? 0 : Find(slotName);
        var name = index < 0 ? slotName.Trim() : ColorSlotCatalog.GetOrCreateSlotName(index);
        if (name == colorSlot)
            return;
        colorSlot = name;
        ApplyColor();
    }

    /// <summary>Whether that changed the picture.</summary>
    public bool ApplyColor()
    {
        if (Get<Graphic>() is not { } graphic)
        {
            DebugKVR.LogWarning(
                $"[{Object.Name}] No Image component found",
                KVR_UIColorTemplateManager.Category,
                this
            );
            return false;
        }
        if (!KVR_UIColorTemplateManager.TryGetColor(ColorIndex, out var color))
            return false;
        if (preserveAlpha)
            color.A = graphic.Color.A;
        if (graphic.Color == color)
            return false;
        graphic.Color = color;
        return true;
    }
}
