namespace quillmoor.loginmanager.runtime;

/// <summary>
/// Points everything that talks to a server at one on this machine, for the whole run: to try accounts, copies, mail
/// and served news by hand, which no shipped settings switch on.
/// </summary>
public static class LocalServices
{
    // Below the one address that tools/services.sh prints; mail has no paths, so it has the next port.
    public const string Social = "social/";
    public const string Copies = "copies/";
    public const string Store = "store/";
    public const string Values = "values/";

    /// <summary>Not a reset's business: the game starts anew after a restored copy.</summary>
    static Uri? address;

    /// <summary>Nothing is pointed at another machine by an option.</summary>
    public static bool IsHere(string where) =>
        Uri.TryCreate(where, UriKind.Absolute, out var uri)
        && uri.Scheme == Uri.UriSchemeHttp
        && uri.IsLoopback;

    public static void Use(string where) => address = new(where.TrimEnd('/') + "/");

    [LoadHook(When.BeforeFirstScene)]
    static void Apply()
    {
        if (address is null)
            return;
        var login = KVR_ConfigUtility.LoadConfig<KVR_LoginConfig>()!;
        login.enableServicesAuth = login.enableSocialAuth = true;
        login.enableCloudSave = login.autoCloudSave = true;
        login.redirectUri = "http://127.0.0.1:0/callback";
        var services = AccountServicesConfig.Instance!;
        services.serverAddress = address.AbsoluteUri;
        services.socialAddress = address + Social;
        services.storeAddress = address + Store;
        services.credentialAddress = address + Store + "credential";
        services.bucket = "practice";
        var copies = KVR_ConfigUtility.LoadConfig<KVR_SecurityConfig>()!;
        copies.CloudSave = copies.RealtimeDb = true;
        copies.RealtimeDbDatabaseUrl = address + Copies;
        KVR_RemoteManagerConfig.Instance!.remoteValuesAddress = address + Values;
        var mail = SupportMailConfig.Instance!;
        (mail.host, mail.port, mail.account) = ("localhost", address.Port + 1, "game@localhost");
        mail.to = ["us@localhost"];
    }
}
