using System.Globalization;

namespace Duskline.Engine;

/// <summary>
/// Numbers follow the chosen language, on every thread and by themselves: whoever writes one for the player just writes
/// it. Dates stay as his machine writes them, or those that are stored could not be read again.
/// </summary>
static class NumberStyle
{
    static readonly Dictionary<string, CultureInfo?> cultures = [];

    public static void Follow(string language)
    {
        Forget();
        var machine = CultureInfo.CurrentCulture;
        // It may be of Austria or of India: that is better than any German or any English.
        if (NameOfLanguage(machine) == language || CultureOf(language) is not { } wanted)
            return;
        var mixed = (CultureInfo)machine.Clone();
        mixed.NumberFormat = wanted.NumberFormat;
        CultureInfo.DefaultThreadCurrentCulture = mixed;
    }

    [OnReset]
    static void Forget() => CultureInfo.DefaultThreadCurrentCulture = null;

    public static string NameOfLanguage(CultureInfo culture) =>
        (culture.IsNeutralCulture ? culture : culture.Parent).EnglishName;

    static CultureInfo? CultureOf(string language)
    {
        if (!cultures.TryGetValue(language, out var known))
            cultures[language] = known = Array.Find(
                CultureInfo.GetCultures(CultureTypes.NeutralCultures),
                culture => culture.EnglishName == language
            );
        return known;
    }
}
