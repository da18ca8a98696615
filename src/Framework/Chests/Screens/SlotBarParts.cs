namespace quillmoor.chestsytem.runtime;

/// <summary>The bar that opens and closes over the places.</summary>
public static class SlotBarParts
{
    public static class Objects2
    {
        public const int Beside = 0;
    }

    public static class Objects3
    {
        public const int Places = 0;
        public const int Closed = 1;
    }

    public static class Images
    {
        public const int Ground = 0;
    }

    public static class Buttons
    {
        public const int Open = 0;
    }

    public static class UIAssigners
    {
        public const int Thumbnail = 0;
    }
}

/// <summary>The first chest, while the bar is closed.</summary>
public static class ThumbnailParts
{
    public static class Objects
    {
        public const int Whole = 0;
    }

    public static class Images
    {
        public const int Picture = 2;
    }
}
