using System.Globalization;

namespace quillmoor.piggybank.runtime;

/// <summary>How the piggy bank's screens write.</summary>
static class PiggyBankText
{
    /// <summary>"950", "1.5K", "2.5M".</summary>
    public static string FormatCurrency(float amount) =>
        amount >= 1_000_000 ? Short(amount / 1_000_000, "F1") + "M"
        : amount >= 1000 ? Short(amount / 1000, "F1") + "K"
        : Short(amount, "F0");

    /// <summary>What it holds, and what it can. In full where the short forms would call it full too early.</summary>
    public static (string Held, string Cap) Contents(float amount, float cap)
    {
        var (held, most) = (FormatCurrency(amount), FormatCurrency(cap));
        return amount < cap && held == most ? (Short(MathF.Floor(amount), "F0"), Short(cap, "F0")) : (held, most);
    }

    static string Short(float amount, string format) => amount.ToString(format, CultureInfo.CurrentCulture);

    /// <summary>The term's text in the player's language, else the usual one.</summary>
    /// <param name="term">In the word lists.</param>
    /// <param name="usual">For games that have no words for it.</param>
    /// <param name="values">For what stands in {[brackets]}.</param>
    public static string Say(
        string term,
        string usual,
        params ReadOnlySpan<(string Name, string Value)> values
    ) => Words.Fill(Words.Find(term) is { Length: > 0 } found ? found : usual, values);

    /// <summary>The item's name in the player's language.</summary>
    public static string NameOf(string currency) =>
        Say($"{KVR_Inventory.localizationPrefix}_{currency}", currency);

    public static string Number(float value) => value.ToString("0.#", CultureInfo.CurrentCulture);

    /// <summary>"50.0": how full the bank is. Not "100.0" before it is.</summary>
    public static string Percent(float share) => Short(MathF.Min(share * 100, share < 1 ? 99.9f : 100), "F1");
}
