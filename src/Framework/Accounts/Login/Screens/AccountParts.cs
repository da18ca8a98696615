namespace quillmoor.loginmanager.runtime;

/// <summary>The account window.</summary>
public static class AccountParts
{
    public static class Texts
    {
        public const int Words = 1;
        public const int Player = 2;
    }

    public static class Buttons
    {
        public const int LogOut = 0;
        public const int Load = 1;
        public const int Save = 2;
    }

    public static class Objects
    {
        public const int Cloud = 0;
    }
}

/// <summary>One way to sign in.</summary>
public static class AccountRowParts
{
    public static class Texts
    {
        public const int Label = 0;
    }

    public static class Images
    {
        public const int Icon = 0;
    }

    public static class Buttons
    {
        public const int SignIn = 0;
        public const int SignOut = 1;
    }
}

/// <summary>The question before something, the sign that it is under way, and the notice after it.</summary>
public static class AccountNoticeParts
{
    public static class Texts
    {
        public const int Title = 0;
        public const int Words = 1;
        public const int YesLabel = 2;
        public const int NoLabel = 3;
    }

    public static class Buttons
    {
        public const int Yes = 0;
        public const int No = 1;
    }
}
