namespace Duskline.Game;

/// <summary>A page of the notebook among the others.</summary>
static class NoteTitleParts
{
    public static class Texts
    {
        public const int Title = 0;
        public const int Words = 1;
    }

    public static class Buttons
    {
        public const int Whole = 0;
    }

    public static class Objects
    {
        public const int New = 0;
    }
}

/// <summary>A page of the notebook that is read.</summary>
static class NoteParts
{
    public static class Texts
    {
        public const int Title = 0;
        public const int Words = 1;
    }

    public static class Buttons
    {
        public const int Skip = 0;
        public const int GoOn = 1;
    }
}
