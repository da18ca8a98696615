namespace quillmoor.chestsytem.runtime;

/// <summary>What came out of a chest, to choose from.</summary>
public static class SelectionParts
{
    public static class Objects
    {
        public const int Most = 0;
        public const int Chosen = 1;
        public const int Of = 2;
    }

    public static class Objects3
    {
        public const int Offer = 0;
    }

    public static class Transforms
    {
        public const int Things = 0;
    }

    public static class Buttons
    {
        public const int Take = 0;
    }

    public static class Texts
    {
        public const int Most = 0;
        public const int Chosen = 1;
        public const int Title = 2;
        public const int Rarity = 3;
    }
}

/// <summary>One thing among them.</summary>
public static class ChoiceParts
{
    public static class Objects
    {
        public const int Chosen = 0;
    }

    public static class Buttons
    {
        public const int Whole = 0;
    }

    public static class ChestContentUIs
    {
        public const int Whole = 0;
    }
}
