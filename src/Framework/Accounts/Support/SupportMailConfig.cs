namespace quillmoor.support.runtime;

/// <summary>
/// The server that takes players' mails to us. Its password never lies here: what ships with the game belongs to
/// everybody.
/// </summary>
public sealed class SupportMailConfig : Asset
{
    const string PasswordVariable = "DUSKLINE_MAIL_PASSWORD";

    /// <summary>Blank: nobody can write to us.</summary>
    public string host = "";
    public int port = 587;

    /// <summary>Its name, and the sender of every mail.</summary>
    public string account = "";

    /// <summary>Who gets the mails.</summary>
    public List<string> to = [];

    public static SupportMailConfig? Instance => KVR_ConfigUtility.LoadConfig<SupportMailConfig>();

    public bool CanSend => host != "" && account != "" && to.Count > 0;

    /// <summary>Without one no login is tried: the server then takes mail for these mailboxes only.</summary>
    internal static string Password => Environment.GetEnvironmentVariable(PasswordVariable) ?? "";

    /// <summary>Servers like to repeat in their complaints what they were told.</summary>
    internal string WithoutSecrets(string text)
    {
        foreach (var secret in (string[])[Password, account, host])
            if (secret != "")
                text = text.Replace(secret, "…", StringComparison.OrdinalIgnoreCase);
        return text;
    }
}
