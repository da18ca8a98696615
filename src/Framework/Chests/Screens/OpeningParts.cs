namespace quillmoor.chestsytem.runtime;

/// <summary>A chest that falls in, takes taps and opens.</summary>
public static class OpeningParts
{
    public static class Objects
    {
        public const int Take = 0;
        public const int Double = 1;
        public const int Glory = 2;
    }

    public static class Objects3
    {
        public const int Hint = 0;
        public const int Ready = 1;
    }

    public static class Transforms
    {
        public const int Places = 0;
        public const int Mouth = 1;
    }

    public static class Transforms2
    {
        public const int Pips = 0;
        public const int Eye = 1;
        public const int Picture = 2;
        public const int Rewards = 3;
    }

    public static class Buttons
    {
        public const int Take = 0;
    }

    public static class Buttons2
    {
        public const int Touch = 0;
    }

    public static class Texts
    {
        public const int Name = 0;
        public const int Rarity = 1;
    }

    public static class TweenAnimations
    {
        public const int Picture = 0;
        public const int Ready = 1;
    }

    public static class UIAssigners
    {
        public const int Pip = 0;
    }
}

/// <summary>One for each tap that the chest takes.</summary>
public static class PipParts
{
    public static class Images
    {
        public const int Fill = 0;
        public const int Frame = 1;
        public const int Icon = 2;
    }

    public static class TweenAnimations
    {
        public const int Frame = 0;
        public const int Whole = 1;
        public const int Shine = 2;
        public const int Icon = 3;
    }
}
