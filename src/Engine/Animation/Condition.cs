using System.Globalization;

namespace Duskline.Engine;

/// <summary>What must hold before a state is left: "Target and not Reloading or Speed > 2".</summary>
sealed class Condition
{
    enum Test : byte
    {
        Set,
        NotSet,
        Over,
        Under,
        Ended,
    }

    readonly record struct Term(Test Test, int Parameter = -1, float Value = 0);

    readonly Term[][] ways; // one of them must hold as a whole

    Condition(Term[][] ways) => this.ways = ways;

    /// <summary>
    /// Parameters that don't exist are reported, and their part of the condition never holds.
    /// </summary>
    public static Condition Parse(string text, Func<string, int> parameter)
    {
        var ways = new List<Term[]>();
        foreach (var way in text.Split(" or "))
        {
            var terms = Array.ConvertAll(way.Split(" and "), t => Read(t.Trim(), parameter));
            if (!Array.Exists(terms, t => t.Test != Test.Ended && t.Parameter < 0))
                ways.Add(terms);
        }
        return new([.. ways]);
    }

    static Term Read(string text, Func<string, int> parameter)
    {
        if (text == "end")
            return new(Test.Ended);
        if (text.StartsWith("not ", StringComparison.Ordinal))
            return new(Test.NotSet, parameter(text[4..].Trim()));
        int at = text.IndexOfAny(['>', '<']);
        if (at < 0)
            return new(Test.Set, parameter(text));
        bool number = float.TryParse(text[(at + 1)..], CultureInfo.InvariantCulture, out float value);
        int which = parameter(number ? text[..at].Trim() : text);
        return new(text[at] == '>' ? Test.Over : Test.Under, which, value);
    }

    /// <summary>Tests the parameters. If it holds, the triggers that it needed are used up.</summary>
    public bool Use(float[] values, ParameterKind[] kinds, bool ended)
    {
        foreach (var way in ways)
        {
            if (!Holds(way, values, ended))
                continue;
            foreach (var term in way)
                if (term.Test == Test.Set && kinds[term.Parameter] == ParameterKind.Trigger)
                    values[term.Parameter] = 0;
            return true;
        }
        return false;
    }

    /// <summary>
    /// Every way to hold uses up a trigger, so it cannot hold again by itself in the next frame.
    /// </summary>
    public bool NeedsTrigger(ParameterKind[] kinds)
    {
        foreach (var way in ways)
            if (!UsesTrigger(way, kinds))
                return false;
        return true;
    }

    static bool UsesTrigger(Term[] way, ParameterKind[] kinds)
    {
        foreach (var term in way)
            if (term.Test == Test.Set && kinds[term.Parameter] == ParameterKind.Trigger)
                return true;
        return false;
    }

    static bool Holds(Term[] way, float[] values, bool ended)
    {
        foreach (var term in way)
        {
            bool holds = term.Test switch
            {
                Test.Ended => ended,
                Test.Set => values[term.Parameter] != 0,
                Test.NotSet => values[term.Parameter] == 0,
                Test.Over => values[term.Parameter] > term.Value,
                _ => values[term.Parameter] < term.Value,
            };
            if (!holds)
                return false;
        }
        return true;
    }
}

/// <summary>What a parameter of an animator holds.</summary>
enum ParameterKind : byte
{
    Float,
    Int,
    Bool,
    Trigger,
}
