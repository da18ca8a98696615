namespace quillmoor.uimanager.runtime;

/// <summary>The counter of a currency.</summary>
public static class CounterParts
{
    public static class Images
    {
        public const int Icon = 0;
        public const int Ground = 1;
        public const int AddMore = 2;
    }

    public static class Texts
    {
        public const int Amount = 0;
    }

    public static class Buttons
    {
        public const int AddMore = 0;
    }
}
