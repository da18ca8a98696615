using System.Globalization;

namespace quillmoor.loginmanager.runtime;

/// <summary>The player's account at a social network. He signs in there, in his browser; our server believes it.</summary>
public sealed class KVR_SocialAuthProvider() : ServiceLoginProvider(KVR_LoginConstants.PROVIDER_SOCIAL)
{
    /// <summary>What the network is asked to tell us.</summary>
    List<string> _permissions = ["public_profile", "email"];

    static BrowserAccount Network => BrowserAccount.Social;

    public override bool HasAccount => Network.IsSignedIn;

    public override Task<KVR_LoginResult> InitializeAsync()
    {
        if (IsInitialized)
            Warn("The social network's provider is initialized already");
        IsInitialized = true;
        return Task.FromResult(KVR_LoginResult.Success());
    }

    /// <summary>A missing or empty list changes nothing.</summary>
    public void SetPermissions(List<string>? permissions)
    {
        if (permissions is not { Count: > 0 })
            return;
        _permissions = [.. permissions];
        Say($"The social network is asked for: {string.Join(", ", _permissions)}");
    }

    /// <summary>Whoever our server knows already, by whichever way, is taken as he is.</summary>
    public override async Task<KVR_LoginResult> SignInAsync()
    {
        if (Service.IsSignedIn)
        {
            Say("The player service has somebody signed in already");
            return Success();
        }
        if (await AuthenticateWithSocialAsync() is { IsFailure: true } refusal)
            return refusal;
        var result = await SignInWithAuthServiceAsync(Network.AccessTokenAsync);
        // Or the next start would wait for an account that our server doesn't want, in place of a guest.
        if (result.Error == KVR_LoginError.InvalidCredentials)
            Network.SignOut();
        return result;
    }

    /// <summary>By his browser, unless the network still knows this install.</summary>
    Task<KVR_LoginResult> AuthenticateWithSocialAsync() => Try(Step.SignIn, async () =>
        {
            if (!Network.IsSignedIn)
                await (await Network.SignInAsync(_permissions)).Ended;
            await Network.AccessTokenAsync();
            Say("The social network knows him");
            return KVR_LoginResult.Success();
        });

    /// <summary>Another way into the account that he plays with.</summary>
    public async Task<KVR_LoginResult> LinkWithSocialAsync()
    {
        if (!Service.IsSignedIn)
            return await Refuse(
                "Whoever links a social network must be signed in to the player service first",
                KVR_LoginError.SessionValidationFailed
            );
        if (await AuthenticateWithSocialAsync() is { IsFailure: true } refusal)
            return refusal;
        return await Try(Step.Link, async () =>
        {
            await Service.LinkAsync(ProviderName, await Network.AccessTokenAsync());
            Say("The social network is linked");
            return Success();
        });
    }

    public override Task<KVR_LoginResult> SignOutAsync()
    {
        Network.SignOut();
        return base.SignOutAsync();
    }

    public override async Task UnlinkAsync()
    {
        if (await UnlinkFromService())
            Network.SignOut();
    }

    public override bool IsTokenValid() => base.IsTokenValid() && Network.IsSignedIn;

    protected override void Describe(Dictionary<string, object?> userData)
    {
        base.Describe(userData);
        if (Network.UserId == "")
            return;
        userData["socialUserId"] = Network.UserId;
        userData["socialTokenExpires"] = Network.Ends.ToString(CultureInfo.CurrentCulture);
    }
}
