namespace Duskline.Framework.Tests;

/// <summary>A way to sign in that answers as the test says.</summary>
sealed class ScriptedProvider(string name = "Account") : IKVR_LoginProvider
{
    public Func<KVR_LoginResult>? Answer;

    public string ProviderName => name;
    public bool IsInitialized => true;
    public bool IsSupported => true;

    public KVR_LoginSession Session(double hours = 1) =>
        new("ada", name, "secret token", World.Clock.GetUtcNow().UtcDateTime.AddHours(hours));

    public Task<KVR_LoginResult> InitializeAsync() => Task.FromResult(KVR_LoginResult.Success());

    public Task<KVR_LoginResult> SignInAsync() =>
        Task.FromResult(Answer?.Invoke() ?? KVR_LoginResult.Success(Session()));

    public Task<KVR_LoginResult> SignOutAsync() => InitializeAsync();

    public Task<KVR_LoginResult> RefreshTokenAsync() => SignInAsync();

    public Task UnlinkAsync() => Task.CompletedTask;

    public bool IsTokenValid() => false;
}
