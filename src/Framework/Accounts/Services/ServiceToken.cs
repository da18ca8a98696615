namespace quillmoor.loginmanager.runtime;

/// <summary>Proves for a while who the player is. Never in a log, a save or a mail.</summary>
readonly record struct ServiceToken(string Text, DateTime Ends)
{
    /// <summary>What is about to end may be refused before the request arrives.</summary>
    static readonly TimeSpan reserve = TimeSpan.FromSeconds(30);

    static DateTime UtcNow => World.Clock.GetUtcNow().UtcDateTime;

    public bool IsGood => !string.IsNullOrEmpty(Text) && UtcNow + reserve < Ends;

    /// <param name="text">As the server gave it.</param>
    /// <param name="seconds">How long it is good; a server that doesn't say means an hour.</param>
    /// <param name="what">For the message, if the token is good for nothing.</param>
    public static ServiceToken From(JsonTree text, JsonTree seconds, string what)
    {
        const double Hour = 3600,
            Year = 365 * 24 * Hour;
        var length = seconds.Exists ? Math.Min(seconds.Number, Year) : Hour;
        var token = new ServiceToken(text.Text, UtcNow.AddSeconds(Math.Max(0, length)));
        return token.IsGood
            ? token
            : throw new AccountServiceException(ServiceFailure.Refused, $"{what}: it gave no usable token");
    }

    // A record would write its text.
    public override string ToString() => IsGood ? "a good token" : "no token";
}
