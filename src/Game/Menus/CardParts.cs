namespace Duskline.Game;

/// <summary>The card of a gun or a thing.</summary>
static class CardParts
{
    public static class Images
    {
        public const int Picture = 0;
        public const int LockedPicture = 1;
        public const int UpgradeIcon = 2;
    }

    public static class Texts
    {
        /// <summary>Of things the amount stands there.</summary>
        public const int Level = 0;
        public const int Name = 1;
        public const int LockedName = 2;
    }

    public static class Buttons
    {
        public const int Whole = 0;
    }

    public static class Objects
    {
        /// <summary>He holds it.</summary>
        public const int Mark = 0;
        public const int SecondMark = 1;
        public const int Upgrade = 2;

        /// <summary>What he does not have is dark: the bone face goes, the lock comes.</summary>
        public const int Face = 3;
        public const int Locked = 4;

        /// <summary>Around the card whose details are open.</summary>
        public const int Outline = 5;
        public const int Lv = 6;
        public const int Frame = 7;
    }
}

/// <summary>Where a gun would go, in the window that asks.</summary>
static class SlotCardParts
{
    public static class Images
    {
        public const int Picture = 0;
    }

    public static class Texts
    {
        public const int Level = 0;
    }

    public static class Buttons
    {
        public const int Whole = 0;
    }
}

/// <summary>The window that asks into which slot a gun shall go.</summary>
static class SlotPickerParts
{
    public static class Transforms
    {
        public const int Slots = 0;
    }
}
