namespace quillmoor.chestsytem.runtime;

/// <summary>A step towards a chest, and the chest once it is there.</summary>
public static class IntervalParts
{
    public static class Objects
    {
        public const int Claim = 0;
    }

    public static class Objects2
    {
        public const int Video = 0;
        public const int Ready = 2;
    }

    public static class Objects3
    {
        public const int Picture = 0;
        public const int Things = 1;
        public const int Most = 2;
    }

    public static class Images
    {
        public const int Filling = 0;
    }

    public static class Buttons
    {
        public const int Claim = 0;
    }

    public static class Buttons2
    {
        public const int Ready = 1;
    }

    public static class Texts
    {
        public const int Rarity = 0;
        public const int Percent = 1;
        public const int Most = 2;
    }

    public static class Sliders
    {
        public const int Marks = 0;
    }
}
