namespace quillmoor.piggybank.runtime;

/// <summary>The window of the piggy bank.</summary>
public static class PiggyBankOfferParts
{
    public static class Texts
    {
        public const int Title = 0;
        public const int Status = 1;
        public const int Held = 2;
        public const int Cap = 3;

        /// <summary>Over the button that buys: the bonus, or what the button does.</summary>
        public const int Buying = 4;
        public const int BuyLabel = 5;
    }

    public static class Buttons
    {
        public const int Done = 0;
        public const int Buy = 1;
    }

    public static class Objects
    {
        public const int First = 0;
    }
}
