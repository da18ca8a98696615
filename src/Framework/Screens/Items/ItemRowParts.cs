namespace quillmoor.uimanager.runtime;

/// <summary>One value of an item, and what the next upgrade adds to it.</summary>
public static class StatRowParts
{
    public static class Images
    {
        public const int Icon = 0;
        public const int Fill = 1;
    }

    public static class Texts
    {
        public const int Name = 0;
        public const int Value = 1;
        public const int Most = 2;
        public const int More = 3;

        /// <summary>Against what he holds now.</summary>
        public const int Difference = 4;
    }

    public static class Sliders
    {
        public const int Grows = 0;

        /// <summary>The gain before it is paid for.</summary>
        public const int Gain = 1;
    }
}

/// <summary>What he has of a currency and what he needs.</summary>
public static class PriceParts
{
    public static class Images
    {
        public const int Icon = 0;
    }

    public static class Texts
    {
        public const int Amount = 0;
    }
}

/// <summary>The notice after an upgrade.</summary>
public static class LearnedParts
{
    public static class Images
    {
        public const int Icon = 0;
    }

    public static class Transforms
    {
        public const int Rows = 0;
    }
}

/// <summary>One value in the notice after an upgrade.</summary>
public static class LearnedRowParts
{
    public static class Images
    {
        public const int Icon = 0;
    }

    public static class Texts
    {
        public const int Value = 0;
        public const int More = 1;
    }
}
