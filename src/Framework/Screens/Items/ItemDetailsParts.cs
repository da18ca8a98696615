namespace quillmoor.uimanager.runtime;

/// <summary>The numbered parts of a window of details.</summary>
public static class ItemDetailsParts
{
    public static class Images
    {
        public const int Icon = 0;
        public const int Rarity = 2;
    }

    public static class Texts
    {
        public const int Name = 0;
        public const int Words = 1;
        public const int Level = 2;
        public const int Most = 3;
        public const int Progress = 4;
        public const int ProgressNeeded = 5;
        public const int Rarity = 6;
    }

    public static class Buttons
    {
        public const int UpgradeIt = 0;
        public const int Watch = 1;
    }

    public static class Objects
    {
        public const int Stats = 0;
        public const int Upgrade = 1;
        public const int Progress = 2;
        public const int ByMoney = 3;
        public const int ByVideo = 4;
        public const int Full = 5;
        public const int Rarity = 6;
        public const int RarityGroup = 7;

        /// <summary>A piece for each level.</summary>
        public const int LevelSteps = 24;
    }

    public static class Transforms
    {
        public const int Stats = 0;
        public const int Prices = 1;

        /// <summary>Over it comes the notice of an upgrade.</summary>
        public const int Stage = 2;

        /// <summary>Why a button does nothing.</summary>
        public const int Notice = 4;
    }

    public static class Sliders
    {
        public const int Steps = 0;
    }
}
