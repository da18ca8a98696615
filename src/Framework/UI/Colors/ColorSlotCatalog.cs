namespace quillmoor.uimanager.runtime;

/// <summary>The colour slots by name and by number, as binders ask for them.</summary>
public static class ColorSlotCatalog
{
    static List<string> Names => KVR_UIColorTemplateManager.Config?.slotNames ?? [];

    /// <summary>The name may be written in any case.</summary>
    public static bool TryGetIndex(string slotName, out int index)
    {
        var name = slotName.Trim();
        index = Names.FindIndex(slot => string.Equals(slot.Trim(), name, StringComparison.OrdinalIgnoreCase));
        return index >= 0;
    }

    /// <summary>A number beyond the last slot has a name, too; binders say that there is no such slot.</summary>
    public static string GetOrCreateSlotName(int index) => ResolveName(Names, index);

    /// <summary>The name at this place, else the usual one.</summary>
    public static string ResolveName(IReadOnlyList<string>? names, int index) =>
        names?.ElementAtOrDefault(index)?.Trim() is { Length: > 0 } name
            ? name
            : KVR_UIColorTemplateConfig.GetDefaultSlotName(index);
}
