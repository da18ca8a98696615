namespace quillmoor.chestsytem.runtime;

/// <summary>What a video brings at once, and how long it takes without one.</summary>
public static class OfferParts
{
    public static class Objects
    {
        public const int Countdown = 0;
        public const int Claim = 1;
        public const int Chest = 2;
    }

    public static class Images
    {
        public const int Picture = 0;
    }

    public static class Transforms
    {
        public const int Things = 0;
    }

    public static class Buttons
    {
        public const int Close = 0;
    }

    public static class Texts
    {
        public const int Countdown = 0;
        public const int Claim = 1;
        public const int Title = 2;
        public const int Rarity = 3;
    }
}

/// <summary>A claimed chest for which there is no room.</summary>
public static class LastChanceParts
{
    public static class Images
    {
        public const int Picture = 0;
    }

    public static class Buttons
    {
        public const int Leave = 0;
    }
}
