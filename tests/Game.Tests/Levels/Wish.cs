using System.Globalization;

namespace Duskline.Game.Tests.Levels;

/// <summary>What who starts a long test can ask for, by variables of its process.</summary>
static class Wish
{
    public static int For(string name, int other) =>
        int.TryParse(System.Environment.GetEnvironmentVariable(name), CultureInfo.InvariantCulture, out int set)
            ? set
            : other;

    /// <summary>For <c>SLOW=2</c> up to two seconds for each asset.</summary>
    public static Func<string, float>? Slowness(int seed)
    {
        int most = For("SLOW", 0);
        var random = new Random(seed);
        return most == 0 ? null : _ => random.NextSingle() * most;
    }
}
