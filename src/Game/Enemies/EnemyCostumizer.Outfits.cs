using System.ComponentModel;

namespace Duskline.Game;

/// <summary>What there is to wear, and the ready outfits.</summary>
public sealed partial class EnemyCostumizer
{
    /// <summary>
    /// The described ones can be told apart from afar; with the bodies that there are, the others look like one of
    /// them.
    /// </summary>
    public enum ReadyEnemyCharacter
    {
        None,

        [Description("hood, blanket, painted teeth")]
        Gang01,

        [Description("hood, armour, shield plate")]
        Gang02,

        [Description("wide brim, breathing mask")]
        Gang03,

        Gang04_Green,
        Gang05_Orange,
        Gang05_Yellow,
        Gang05_Purple,

        [Description("long coat, grey tail")]
        Boss01,

        Police,

        [Description("helmet, armour, tanks")]
        Gang06_NoMaskFace01,

        Worker01,
        Gang06_NoMaskFace02,

        [Description("hair on end, long scarf")]
        Gang06_NoMaskFace03,

        Gang06_NoMaskFace04,
        Gang06_NoMaskFace05,
        Gang06_NoMaskFace06,
        Gang06_NoMaskFace07,
        Gang06_NoMaskFace08,
        Prisoner01,
        Prisoner02,
        Prisoner03,
        Prisoner04,
        FatBoy01,
        FatBoy02,
        FatBoy03_Mask,
        FatBoy04,

        [Description("cape, cap")]
        CityBoy01,

        CityBoy02,
        CityBoy03_Mask,
        CityBoy04_Mask,
        CityBoy05,
    }

    public enum _EnemyMasks
    {
        None,
        Joker,
        BagMask,
        GasMask,
        HockeyMask,
        WeldingMask,
    }

    public enum _EnemyBags
    {
        None,
        Bag01,
        Bag02,
        Bag03,
        Bag04,
    }

    public enum _EnemyHeads
    {
        None,
        HeadWithMash01,
        Head02,
        Head03,
        Head04,
        Head05,
        Head06,
        Head07,
        Head08,
        Head10,
        Head11,
        Head12,
        Head13,
    }

    public enum _EnemyVest
    {
        None,
        Vest01,
        Holster01,
    }

    public enum _EnemyPant
    {
        None,
        Pant01,
        Pant02,
        Pant03,
        Pant04,
    }

    public enum _EnemyGlass
    {
        None,
        Glass01,
        Glass02,
    }

    public enum _EnemyBot
    {
        None,
        Bot01,
        Bot02,
        Bot03,
    }

    public enum _EnemyShirt
    {
        None,
        Shirt01,
        Shirt02,
        Shirt03,
        Shirt04,
        Shirt05,
        Shirt06,
    }

    public enum _EnemyHands
    {
        None,
        Hands01,
        Hands02,
    }

    public enum _EnemyHats
    {
        None,
        Bruise,
        Helmet,
        Cap,
        Beanie,
    }

    public enum _EnemyJackets
    {
        None,
        Jacket01,
        Jacket02,
    }

    public enum _EnemyHairs
    {
        None,
        Hair01,
        Hair02,
    }

    public enum _EnemyBeards
    {
        None,
        Beard01,
        Beard02,
    }

    public enum _CharacterObject
    {
        None,
        CustomChar01,
        CustomChar02,
        Boss,
        Police,
        Worker,
        Prisoner,
    }

    /// <summary>
    /// Mask, bag, head, vest, trousers, glasses, boots, shirt, hands, hat, jacket, hair, beard, whole body.
    /// </summary>
    static readonly byte[][] Outfits =
    [
        [1, 1, 1, 0, 2, 0, 1, 1, 1, 0, 0, 0, 0, 0], // Gang01
        [4, 0, 1, 2, 2, 0, 3, 2, 1, 0, 0, 0, 0, 0], // Gang02
        [2, 0, 3, 0, 1, 0, 1, 1, 1, 0, 0, 0, 0, 0], // Gang03
        [0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1], // Gang04_Green
        [2, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 2], // Gang05_Orange
        [1, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 2], // Gang05_Yellow
        [2, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 2], // Gang05_Purple
        [0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 3], // Boss01
        [0, 0, 8, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 4], // Police
        [0, 0, 7, 0, 2, 0, 3, 2, 1, 0, 0, 0, 0, 0], // Gang06_NoMaskFace01
        [0, 0, 9, 0, 0, 0, 0, 0, 1, 2, 0, 0, 0, 5], // Worker01
        [0, 0, 9, 0, 1, 2, 3, 1, 1, 0, 0, 0, 0, 0], // Gang06_NoMaskFace02
        [0, 0, 4, 0, 1, 1, 3, 3, 2, 3, 0, 0, 0, 0], // Gang06_NoMaskFace03
        [0, 0, 1, 0, 2, 0, 1, 2, 1, 0, 0, 0, 0, 0], // Gang06_NoMaskFace04
        [0, 0, 4, 0, 2, 0, 1, 2, 1, 0, 0, 0, 0, 0], // Gang06_NoMaskFace05
        [0, 0, 3, 0, 2, 0, 1, 1, 1, 0, 0, 0, 0, 0], // Gang06_NoMaskFace06
        [0, 0, 2, 0, 2, 0, 1, 1, 1, 0, 0, 0, 0, 0], // Gang06_NoMaskFace07
        [0, 0, 3, 0, 2, 0, 1, 2, 1, 0, 0, 0, 0, 0], // Gang06_NoMaskFace08
        [0, 0, 10, 0, 0, 0, 0, 0, 2, 0, 0, 0, 0, 6], // Prisoner01
        [0, 0, 7, 0, 0, 0, 0, 0, 2, 0, 0, 0, 0, 6], // Prisoner02
        [0, 0, 6, 0, 0, 0, 0, 0, 2, 0, 0, 0, 0, 6], // Prisoner03
        [0, 0, 3, 0, 0, 0, 0, 0, 2, 0, 0, 0, 0, 6], // Prisoner04
        [0, 0, 11, 0, 4, 0, 1, 5, 1, 1, 2, 0, 1, 0], // FatBoy01
        [0, 0, 11, 0, 4, 0, 3, 5, 1, 4, 2, 0, 1, 0], // FatBoy02
        [1, 0, 11, 0, 4, 0, 3, 5, 1, 0, 2, 1, 1, 0], // FatBoy03_Mask
        [0, 4, 10, 0, 4, 0, 3, 5, 1, 0, 2, 0, 0, 0], // FatBoy04
        [0, 3, 12, 0, 3, 1, 1, 6, 1, 0, 0, 0, 0, 0], // CityBoy01
        [0, 4, 12, 0, 1, 0, 1, 4, 2, 0, 0, 2, 0, 0], // CityBoy02
        [4, 4, 12, 0, 3, 0, 1, 2, 2, 1, 1, 0, 0, 0], // CityBoy03_Mask
        [3, 0, 12, 0, 3, 0, 1, 2, 2, 0, 1, 2, 0, 0], // CityBoy04_Mask
        [0, 0, 10, 0, 3, 2, 1, 6, 2, 0, 0, 0, 2, 0], // CityBoy05
    ];
}
