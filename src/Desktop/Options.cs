using Duskline.Framework;
using quillmoor.loginmanager.runtime;

namespace Duskline.Desktop;

/// <summary>What a player, a test or a picture may ask of the program when it starts.</summary>
public sealed record Options
{
    public const string Help = """
        Duskline [options]
          --size 1280x720                 the window, which then never fills the screen
          --quality high|medium|low       instead of the level that the game picks for this machine
          --data DIR                      where saved games and settings lie
          --seed N                        the same chance every time
          --scene KEY                     start here instead of the menu
          --stop street_2/1               play a level from one of its stops on; 0 is the first.
                                          street_2/1/out: he leans out by himself, for pictures
          --consent yes|no                answers for a player who hasn't been asked about his data yet
          --store practice                sells for practice money. The goods are real: a --data folder of its
                                          own keeps them out of your progress
          --services http://127.0.0.1:N   accounts, copies, mail and news from servers on this machine;
                                          tools/services.sh starts some
          --shot FILE --after SECONDS     write a picture of the window, then quit
          --times FILE                    write what each frame takes, and what makes slow ones slow
        """;

    public int Width { get; init; }
    public int Height { get; init; }
    public Quality? Quality { get; init; }
    public string? Data { get; init; }
    public int? Seed { get; init; }
    public string Scene { get; init; } = "Main";
    public (string Segment, int Number, bool LeansOut)? Stop { get; init; }
    public UserResponse Consent { get; init; }
    public bool PracticeStore { get; init; }
    public string? Services { get; init; }
    public string? Shot { get; init; }
    public float After { get; init; } = 1;
    public string? Times { get; init; }

    /// <summary>Throws <see cref="FormatException"/> with a sentence for the player.</summary>
    public static Options Read(string[] words)
    {
        var options = new Options();
        for (int i = 0; i < words.Length; i += 2)
        {
            string name = words[i];
            if (i + 1 == words.Length)
                throw new FormatException($"{name} needs a value.");
            string value = words[i + 1];
            options = name switch
            {
                "--size" => options.Sized(value),
                "--quality" when Enum.TryParse<Quality>(value, true, out var q) && Enum.IsDefined(q) =>
                    options with { Quality = q },
                "--data" => options with { Data = Path.GetFullPath(value) },
                "--seed" when int.TryParse(value, out int n) => options with { Seed = n },
                "--scene" => options with { Scene = value },
                "--stop"
                    when value.Split('/') is [var level, var stop, .. var rest]
                        && int.TryParse(stop, out int n)
                        && n >= 0 => options with
                {
                    Scene = "range",
                    Stop = (level, n, rest is ["out"]),
                },
                "--consent" when value is "yes" or "no" => options with
                {
                    Consent = value == "yes" ? UserResponse.Yes : UserResponse.No,
                },
                "--store" when value == "practice" => options with { PracticeStore = true },
                "--services" when LocalServices.IsHere(value) => options with { Services = value },
                "--shot" => options with { Shot = Path.GetFullPath(value) },
                "--times" => options with { Times = Path.GetFullPath(value) },
                "--after" when float.TryParse(value, Invariant, out float s) && s >= 0 => options with
                {
                    After = s,
                },
                "--quality" or "--seed" or "--after" or "--stop" or "--consent" or "--store" or "--services" =>
                    throw new FormatException($"{name} cannot be '{value}'."),
                _ => throw new FormatException($"There is no option {name}."),
            };
        }
        return options;
    }

    static readonly IFormatProvider Invariant = System.Globalization.CultureInfo.InvariantCulture;

    Options Sized(string value)
    {
        var parts = value.Split('x');
        if (
            parts.Length == 2
            && int.TryParse(parts[0], out int width)
            && int.TryParse(parts[1], out int height)
            && width is >= 160 and <= 16384
            && height is >= 160 and <= 16384
        )
            return this with { Width = width, Height = height };
        throw new FormatException($"--size is written like 1280x720, not '{value}'.");
    }
}
