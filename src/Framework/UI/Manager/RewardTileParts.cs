namespace quillmoor.uimanager.runtime;

/// <summary>One thing that the player gets.</summary>
public static class RewardTileParts
{
    public static class Objects
    {
        public const int Shine = 1;
        public const int More = 2;
    }

    public static class Texts
    {
        public const int Amount = 0;
        public const int Name = 1;
    }
}
