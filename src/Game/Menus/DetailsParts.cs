namespace Duskline.Game;

/// <summary>
/// What the inventory's details have beside the parts of every item's: <see cref="ItemDetailsParts"/>.
/// </summary>
static class DetailsParts
{
    public static class Texts
    {
        public const int Kind = 7;
        public const int Held = 8;
        public const int FoundLeft = 9;
    }

    public static class Buttons
    {
        public const int Equip = 2;
        public const int Buy = 4;
        public const int WatchToOwn = 5;
        public const int Use = 6;
    }

    public static class Objects
    {
        public const int EquipArea = 7;

        /// <summary>What the next level costs.</summary>
        public const int Prices = 8;
        public const int Equip = 10;
        public const int Spare = 11;

        /// <summary>Where it turns on its stage.</summary>
        public const int View = 12;
        public const int Lock = 13;
        public const int Buying = 14;
        public const int Watching = 15;

        /// <summary>What a locked gun costs.</summary>
        public const int Costs = 16;
        public const int Owned = 17;
        public const int UseArea = 18;
        public const int Stats = 19;
        public const int CanUpgrade = 20;

        /// <summary>Eating or drinking it would help now.</summary>
        public const int Helps = 21;
        public const int LevelArea = 22;
        public const int Equipped = 23;
        public const int Close = 25;
        public const int Found = 26;
    }

    public static class Transforms
    {
        public const int Costs = 3;
    }
}

/// <summary>What the soldier's page has beside the parts of every item's details.</summary>
static class SoldierParts
{
    public static class Objects
    {
        public const int View = 12;
        public const int CanUpgrade = 13;

        /// <summary>What he can do, and what he carries.</summary>
        public const int Soldier = 25;
        public const int Carried = 26;
    }

    public static class Transforms
    {
        public const int Things = 3;
    }

    /// <summary>Health, hunger and thirst follow one another in each list.</summary>
    public static class Images
    {
        public const int HealthIcon = 5;
        public const int HealthBarFill = 8;
    }

    public static class Sliders
    {
        public const int Health = 1;
    }
}
