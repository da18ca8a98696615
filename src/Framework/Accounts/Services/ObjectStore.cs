namespace quillmoor.loginmanager.runtime;

/// <summary>
/// Keeps texts as objects in a bucket. Each request shows whose it is, and a key that opens this player's own folder
/// for a while.
/// </summary>
/// <param name="token">Of the player's session.</param>
sealed class ObjectStore(string token)
{
    const string What = "The object store";
    const int MostBytes = 32 << 20;

    /// <summary>Under which the system keeps the key.</summary>
    const string ServiceAccountKeyPath = "Storage_Key";

    /// <summary>One that was fetched for this very work and is refused won't get better.</summary>
    bool isKeyFresh;

    static AccountServicesConfig Settings => AccountServicesConfig.Instance ?? new();

    static string BucketName => Settings.bucket;

    /// <summary>It belongs to who was signed in.</summary>
    public static void ForgetKey() => ProtectedKeys.Delete(ServiceAccountKeyPath);

    public Task Write(string name, string text) => Ask(WebMethod.Put, PathOf(name), text);

    public async Task<string> Read(string name) => (await Ask(WebMethod.Get, PathOf(name))).Text;

    /// <summary>The names that begin so, in the store's own order.</summary>
    public async Task<List<string>> List(string beginning)
    {
        var answer = await Ask(WebMethod.Get, "?prefix=" + Uri.EscapeDataString(beginning));
        return
        [
            .. Json.Tree(answer.Text)
                .Items.Select(static name => name.Text)
                .Where(name => name.StartsWith(beginning, StringComparison.Ordinal)),
        ];
    }

    /// <summary>Nobody's name leads into another folder.</summary>
    static string PathOf(string name)
    {
        var parts = name.Split('/');
        return parts.Any(static part => part is "" or "." or "..")
            ? throw new ArgumentException("The object's name cannot be used")
            : "/" + string.Join('/', parts.Select(Uri.EscapeDataString));
    }

    async Task<WebCall> Ask(WebMethod method, string path, string? text = null)
    {
        try
        {
            return await Send(method, path, text, await Key());
        }
        catch (AccountServiceException refusal) when (refusal.Code is 401 or 403 && !isKeyFresh)
        {
            ForgetKey();
            return await Send(method, path, text, await Key());
        }
    }

    Task<WebCall> Send(WebMethod method, string path, string? text, string key)
    {
        var address = $"{Settings.storeAddress.TrimEnd('/')}/{Uri.EscapeDataString(BucketName)}{path}";
        var request = new WebRequest(address, method) { MostBytes = MostBytes };
        request.Headers["X-Storage-Key"] = key;
        if (text is not null)
        {
            request.Text = text;
            request.Headers["Content-Type"] = "application/json";
        }
        return ServiceCall.Send(What, request, token);
    }

    async Task<string> Key()
    {
        const string Missing = "The key to the object store";
        if (ProtectedKeys.Read(ServiceAccountKeyPath).Text is { } known)
            return known;
        var request = new WebRequest(Settings.credentialAddress) { MostBytes = 1 << 14 };
        var key = (await ServiceCall.Send(Missing, request, token)).Text.Trim();
        if (key is "" || key.Any(char.IsControl))
            throw new AccountServiceException(ServiceFailure.NoAnswer, $"{Missing}: the answer is none");
        isKeyFresh = true;
        if (!ProtectedKeys.Write(ServiceAccountKeyPath, key))
            DebugKVR.LogWarning($"{Missing} can't be kept: it is fetched again next time", "Cloud");
        return key;
    }
}
