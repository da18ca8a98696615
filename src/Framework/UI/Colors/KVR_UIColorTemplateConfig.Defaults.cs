using System.Globalization;

namespace quillmoor.uimanager.runtime;

/// <summary>What a configuration without colours of its own begins with.</summary>
public sealed partial class KVR_UIColorTemplateConfig
{
    /// <summary>A set of colours to begin with, written as people write colours.</summary>
    public sealed record PaletteSeed(string Name, string[] HexColors);

    public const int DefaultSlotCount = 20;

    public static readonly IReadOnlyList<string> DefaultSlotNames =
    [
        "Primary", "Secondary", "Accent", "Background", "Foreground", "Highlight", "Warning", "Success",
        "Info", "Disabled", "Border", "Outline", "Shadow", "Overlay", "TextPrimary", "TextSecondary",
        "TextInverted", "BrandPrimary", "BrandSecondary", "Custom",
    ];

    public static readonly IReadOnlyList<PaletteSeed> DefaultPaletteSeeds =
    [
        Seed(
            "Neon Nights",
            "05060F 0D1225 152447 1E3A6D 25529A 2F6CC9 3986F8 3FA9FF 34D0FF 2BF0FF "
                + "2DFFE9 36FFB5 4CFF84 73FF5B 9DFF46 C8FF5A F4FF80 FFD16E FF8E8E FF4AB3"
        ),
        Seed(
            "Solar Flare",
            "140901 2E1200 4C1C00 6C2700 8C3200 B03E00 D44A00 F75700 FF6F00 FF8900 "
                + "FFA300 FFBE00 FFD900 FFF200 FFE54C FFCB73 FFA58B FF7B9A FF52A8 FF2CB4"
        ),
        Seed(
            "Arcade Retro",
            "060914 111B2D 1E2E46 2C4160 3B547A 4A6894 5B7CAE 6C91C8 7EA6E2 90BCFC "
                + "A9D2FF C0E6FF F3FFF6 FFEAEE FFC8E2 FFA4D0 FF7DB7 FF5A96 FF3D6E FF2145"
        ),
        Seed(
            "Mystic Forest",
            "04140A 0A2613 12381B 194B24 215F2C 2A7335 33883D 3D9E46 48B64F 55CE57 "
                + "63E861 76F574 89FF8A 9EFFA8 B4FFC6 CBFFE2 E0FFF8 C7E9FF 9BC9FF 6EA8FF"
        ),
        Seed(
            "Candy Pop",
            "FFF5F8 FFE3F1 FFD0EB FFBEE4 FFACDE FF9AD8 FF88D2 FF76CC FF64C6 FF52C0 "
                + "FF70A6 FF8D8D FFA873 FFC15A FFD743 FFEE2E D9FF73 B4FFB0 8DFFE9 66E9FF"
        ),
        Seed(
            "Cyber Sunset",
            "07040D 12081B 1D0D2A 291339 351948 421F58 4F2568 5D2B78 6B3288 793A98 "
                + "8842A9 984BBB A855CD B860DF C86AF1 DA75FF ED8FFF FFA8E1 FFC2B6 FFDC8B"
        ),
        Seed(
            "Ocean Depths",
            "011019 021C2A 03273B 04324C 053D5D 06486E 07547F 0A6090 0E6CA2 1378B3 "
                + "1984C5 1F90D7 25A0E6 2CB0F3 35C0FF 56D1FF 7FE1FF A9F0FF D2FDFF F4FFFF"
        ),
        Seed(
            "Desert Mirage",
            "20150A 2D1D0E 392513 462D17 53351B 613D1F 704523 7F4F27 8F592C 9F6431 "
                + "B06F36 C17B3B D38741 E49347 F4A04D FFAF54 FFD06A FFE88F FFF6B5 FFFBE0"
        ),
        Seed(
            "Crystal Frost",
            "0C121C 131D2B 1A2739 223148 2A3C56 334664 3C5173 465B81 516690 5C71A0 "
                + "677CB0 7388C1 7F94D1 8BA0E2 97ACF2 A9BBFF BDCAFF D0DAFF E2EAFF F4FAFF"
        ),
        Seed(
            "Aurora Bloom",
            "08120F 0D1F19 123C30 185946 1E765D 248374 2B908B 349DA3 3DAABA 47B7D2 "
                + "51C4EA 5BD1FF 73D6FF 8DDCFF A7E2FF C1E8FF DBCFFF F2B6FF FF9CDC FF83B1"
        ),
    ];

    static PaletteSeed Seed(string name, string colors) => new(name, colors.Split(' '));

    /// <summary>Beyond the known ones they are only numbered.</summary>
    public static string GetDefaultSlotName(int index) =>
        index < DefaultSlotCount
            ? DefaultSlotNames[index]
            : string.Create(CultureInfo.InvariantCulture, $"Slot{index + 1}");

    /// <summary>One set for each palette; a short palette begins again.</summary>
    public static List<TemplateDefinition> CreateDefaultTemplates(int slotCount) =>
        [
            .. DefaultPaletteSeeds.Select(seed =>
                TemplateDefinition.Create(seed.Name, seed.HexColors, slotCount)
            ),
        ];

    /// <summary>With or without #, also in its short form; white if it is no colour.</summary>
    public static Color ColorFromHex(string text)
    {
        var digits = text.TrimStart('#');
        if (digits.Length is 3 or 4)
            digits = string.Concat(digits.Select(digit => new string(digit, 2)));
        return Color.FromHex(digits) ?? Color.White;
    }

    protected override void OnLoaded() => SanitizeTemplates();

    /// <summary>A configuration always has colours and names for them.</summary>
    public void SanitizeTemplates()
    {
        if (templates.Count == 0)
        {
            templates = CreateDefaultTemplates(DefaultSlotCount);
            activeTemplateKey = templates[0].templateKey;
        }
        if (slotNames.Count == 0)
            slotNames = [.. DefaultSlotNames];
    }
}
