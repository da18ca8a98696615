namespace quillmoor.uimanager.runtime;

/// <summary>The numbered parts of the window with all that an inventory holds.</summary>
public static class StoresParts
{
    public static class Texts
    {
        public const int SortedBy = 0;
    }

    public static class Buttons
    {
        public const int Sort = 0;
        public const int Info = 1;
    }

    public static class Transforms
    {
        public const int Groups = 0;
    }
}

/// <summary>The title over the things of one kind.</summary>
public static class StoresHeadingParts
{
    public static class Texts
    {
        public const int Label = 0;
    }
}

/// <summary>One thing in that window, or some of a kind.</summary>
public static class StoresTileParts
{
    public static class Images
    {
        public const int Picture = 0;
        public const int Rarity = 1;
    }

    public static class Texts
    {
        public const int Amount = 0;
    }

    public static class Buttons
    {
        public const int Tap = 0;
    }

    public static class Objects
    {
        /// <summary>Only on what is counted, not shown piece by piece.</summary>
        public const int Kind = 0;
        public const int Count = 2;
    }

    public static class Transforms
    {
        public const int Notice = 0;
    }
}
