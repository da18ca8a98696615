namespace Duskline.Framework.Tests;

/// <summary>A game with nothing but the login in it.</summary>
sealed class SignedInGame : IDisposable
{
    public readonly TestHost Game = new();

    /// <summary>What the login told, in order.</summary>
    public readonly List<string> Told = [];
    public ScriptedProvider Account = new();

    public SignedInGame(bool keepsSignedIn = false) => Start(keepsSignedIn);

    public KVR_LoginManager Login => KVR_LoginManager.Present!;

    public void Start(bool keepsSignedIn)
    {
        World.New("Hub").Add<KVR_GameSettings>();
        var home = World.New("Login");
        var start = home.Add<KVR_LoginManager>().InitializeAsync(default);
        Game.Until(() => start.IsCompleted);
        Login.RegisterProvider(Account = new());
        KVR_LoginEvents.OnSignedIn += _ => Told.Add("in");
        KVR_LoginEvents.OnSignedOut += () => Told.Add("out");
        KVR_LoginEvents.OnSessionRefreshed += session => Told.Add($"refreshed {session!.Provider}");
        KVR_LoginEvents.OnAuthenticationError += error => Told.Add($"{(int)error}");
        if (keepsSignedIn)
            home.Add<KeepsSignedIn>();
        Game.Frames(5);
    }

    /// <summary>As after a night: the same machine, another day.</summary>
    public void Restart(double hours)
    {
        Game.Restart();
        Game.Pass(TimeSpan.FromHours(hours));
        Start(keepsSignedIn: true);
    }

    /// <summary>The result's code, then what was told meanwhile.</summary>
    public string Ask(Task<KVR_LoginResult> request)
    {
        Told.Clear();
        return End(request);
    }

    public string Ask(Func<KVR_LoginManager, Task<KVR_LoginResult>> request)
    {
        Told.Clear();
        return End(request(Login));
    }

    string End(Task<KVR_LoginResult> request)
    {
        Game.Until(() => request.IsCompleted);
        Assert.True(request.IsCompletedSuccessfully);
        return string.Join(", ", [$"{(int)request.Result.Error}", .. Told]);
    }

    public void Dispose() => Game.Dispose();
}
