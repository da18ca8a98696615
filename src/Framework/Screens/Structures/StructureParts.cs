namespace quillmoor.uimanager.runtime;

/// <summary>The numbered parts of the view of a building.</summary>
public static class StructureParts
{
    public static class Texts
    {
        public const int Name = 0;
        public const int Words = 1;
        public const int Type = 2;
        public const int Level = 3;
        public const int Brings = 4;
        public const int Brought = 5;
    }

    public static class Images
    {
        public const int Picture = 0;
        public const int ResourcePicture = 1;
    }

    public static class Buttons
    {
        public const int Build = 0;
        public const int Blocked = 1;
        public const int Bring = 2;
    }

    public static class Objects
    {
        public const int BuildIt = 0;
        public const int Wait = 1;
        public const int Resource = 2;
    }

    public static class Transforms
    {
        public const int Values = 0;
        public const int Needs = 1;
    }
}

/// <summary>One value of a building.</summary>
public static class StructureValueParts
{
    public static class Texts
    {
        public const int Name = 0;
        public const int Value = 1;
    }

    public static class Images
    {
        public const int Icon = 0;
    }
}

/// <summary>One thing that the next level of a building needs.</summary>
public static class StructureNeedParts
{
    public static class Texts
    {
        public const int Amount = 0;
    }

    public static class Images
    {
        public const int Icon = 0;
    }

    public static class Buttons
    {
        public const int GoThere = 0;
    }

    public static class Objects
    {
        public const int Met = 0;
        public const int Missing = 1;
    }
}
