namespace quillmoor.dailyquest.runtime;

/// <summary>The day's quests, with its prizes.</summary>
public static class QuestWindowParts
{
    public static class Texts
    {
        public const int Left = 0;
    }

    public static class Sliders
    {
        public const int Bar = 0;
    }

    public static class Buttons
    {
        public const int Close = 0;

        /// <summary>Leads to the quests of the next manager.</summary>
        public const int Next = 1;
        public const int ClaimAll = 2;
    }

    public static class Objects
    {
        public const int Bar = 0;
    }

    public static class Transforms
    {
        public const int Rows = 0;
        public const int Prizes = 1;
    }
}

/// <summary>One quest in the window.</summary>
public static class QuestEntryParts
{
    public static class Texts
    {
        public const int Words = 0;
        public const int Count = 1;
    }

    public static class Images
    {
        public const int Icon = 0;
    }

    public static class Sliders
    {
        public const int Way = 0;
    }

    public static class Buttons
    {
        public const int Claim = 0;
        public const int ChangeButton = 1;
    }

    public static class Objects
    {
        public const int Claimed = 0;
        public const int Change = 1;
    }

    public static class Transforms
    {
        public const int Brings = 0;

        /// <summary>Seen while there is something left to do.</summary>
        public const int Count = 1;
    }
}

/// <summary>A prize on the bar of the day.</summary>
public static class PrizeParts
{
    public static class Texts
    {
        public const int Amount = 0;
        public const int Name = 1;
    }

    public static class Images
    {
        public const int Icon = 0;
    }

    public static class Buttons
    {
        public const int Whole = 0;
    }

    public static class Objects
    {
        public const int Ready = 0;
    }
}

/// <summary>Asks whether a reward shall be multiplied for a video.</summary>
public static class MultiplierParts
{
    public static class Buttons
    {
        public const int PlainTake = 0;
        public const int DoubledTake = 1;
        public const int Close = 2;
    }

    public static class Transforms
    {
        public const int PlainThings = 0;
        public const int DoubledThings = 1;
    }
}

/// <summary>The notice that a quest is done.</summary>
public static class QuestDoneParts
{
    public static class Texts
    {
        public const int Count = 0;
        public const int Words = 1;
    }

    public static class Images
    {
        public const int Check = 0;
    }

    public static class Sliders
    {
        public const int Way = 0;
    }
}

/// <summary>The button in the menu, below the level of the quests.</summary>
public static class LockedButtonParts
{
    public static class Texts
    {
        public const int Level = 0;
    }

    public static class Buttons
    {
        public const int Whole = 0;
    }
}
