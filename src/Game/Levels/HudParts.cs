namespace Duskline.Game;

/// <summary>What the player reads and presses in a fight.</summary>
static class HudParts
{
    public static class Texts
    {
        public const int Level = 0;
    }

    public static class Images
    {
        public const int BackpackIcon = 0;
    }

    public static class Buttons
    {
        public const int ReloadButton = 0;
        public const int Backpack = 1;
    }

    public static class Objects
    {
        /// <summary>Where a finger leans him out.</summary>
        public const int Touch = 0;
        public const int BackpackIcon = 4;

        /// <summary>Something in the backpack is worth a look.</summary>
        public const int BackpackNew = 5;
    }

    public static class Sliders
    {
        public const int Health = 0;

        /// <summary>A bar that follows the first more slowly, where a template has one.</summary>
        public const int SecondHealth = 1;
    }

    public static class Transforms
    {
        public const int Guns = 0;
        public const int Throwables = 1;
    }
}

/// <summary>The red flash, and the meter of how long he has been in the open.</summary>
static class DangerParts
{
    public static class Texts
    {
        public const int MeterWarning = 0;
    }

    public static class Images
    {
        public const int Hit = 0;
        public const int MeterFill = 1;
    }

    public static class Objects
    {
        public const int Meter = 0;
    }
}

/// <summary>One of his guns: large while he holds it, else a slot.</summary>
static class GunParts
{
    public static class Images
    {
        public const int HeldPicture = 0;
        public const int OtherPicture = 1;
    }

    public static class Texts
    {
        public const int OtherAmount = 0;
        public const int HeldLoaded = 1;
        public const int HeldLeft = 2;
    }

    public static class Buttons
    {
        public const int Other = 0;
    }

    public static class Objects
    {
        public const int Held = 0;
        public const int Other = 1;
    }

    public static class Sliders
    {
        public const int Held = 0;
    }
}

/// <summary>Which gun went, which one came.</summary>
static class GunChangeParts
{
    public static class Images
    {
        public const int Old = 0;
        public const int New = 1;
    }
}

/// <summary>A kind of grenade in a fight.</summary>
static class ThrowableParts
{
    public static class Images
    {
        public const int Picture = 0;
    }

    public static class Texts
    {
        public const int Amount = 0;
    }

    public static class Buttons
    {
        public const int Whole = 0;
    }
}

/// <summary>A find on its way into the backpack.</summary>
static class FlyingFindParts
{
    public static class Images
    {
        public const int Icon = 0;
    }
}

/// <summary>The chest at the end of a segment.</summary>
static class ChestPopupParts
{
    public static class Buttons
    {
        public const int Open = 2;
        public const int Inventory = 3;
    }

    public static class Objects
    {
        public const int Continue = 0;
        public const int Claimed = 1;
        public const int New = 2;
        public const int Close = 3;

        /// <summary>Says what the cross means while the chest is shut.</summary>
        public const int Leave = 4;
    }
}
