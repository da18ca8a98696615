namespace quillmoor.loginmanager.runtime;

/// <summary>Where the servers behind accounts are. Blank: there is none, and nothing is ever sent.</summary>
public sealed class AccountServicesConfig : Asset
{
    /// <summary>Signs players in, and knows them afterwards.</summary>
    public string serverAddress = "";

    /// <summary>The social network's own sign-in.</summary>
    public string socialAddress = "";

    /// <summary>Keeps copies as objects in <see cref="bucket"/>.</summary>
    public string storeAddress = "";

    /// <summary>Hands out the key to the signed-in player's own folder there, for a short time.</summary>
    public string credentialAddress = "";
    public string bucket = "";

    public static AccountServicesConfig? Instance => KVR_ConfigUtility.LoadConfig<AccountServicesConfig>();
}
