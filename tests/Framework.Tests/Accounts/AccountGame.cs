using System.Net;
using Duskline.Tests;

namespace Duskline.Framework.Tests;

/// <summary>A game with the login in it, its servers on this machine, and a browser that does as it is told.</summary>
sealed class AccountGame : IDisposable
{
    public TestHost Game { get; private set; } = new();
    public readonly AccountServer Network = new();
    public readonly AccountServer Server;
    public readonly CloudServer Copies;
    public readonly ObjectServer Objects;
    readonly string? scene;

    /// <summary>What the login told of failures.</summary>
    public readonly List<KVR_LoginError> Errors = [];

    /// <param name="scene">Where he begins; else there is nothing but the login.</param>
    public AccountGame(string? scene = null)
    {
        this.scene = scene;
        Server = new(network: Network);
        Copies = new(Server);
        Objects = new(Server);
        Start();
    }

    public KVR_LoginManager Login => KVR_LoginManager.Present!;

    public void Start()
    {
        World.Current.System<WebSystem>().Instead = null;
        var settings = KVR_ConfigUtility.LoadConfig<KVR_LoginConfig>()!;
        settings.enableServicesAuth = settings.enableSocialAuth = true;
        settings.redirectUri = "http://127.0.0.1:0/callback";
        var services = AccountServicesConfig.Instance!;
        (services.serverAddress, services.socialAddress) = (Server.Address, Network.Address);
        (services.storeAddress, services.bucket) = (Objects.Address, "practice");
        services.credentialAddress = Objects.Address + "credential";
        var copies = KVR_ConfigUtility.LoadConfig<KVR_SecurityConfig>()!;
        (copies.CloudSave, copies.RealtimeDbDatabaseUrl) = (true, Copies.Address);
        if (scene is not null)
            Game.Load(scene);
        else
        {
            World.New("Hub").Add<KVR_GameSettings>();
            var home = World.New("Login");
            var start = home.Add<KVR_LoginManager>().InitializeAsync(default);
            Until(() => start.IsCompleted);
            home.Add<KeepsSignedIn>();
        }
        KVR_LoginEvents.OnAuthenticationError += Errors.Add;
        Until(() => Login.IsSignedIn || Login.KnownAccount != "");
    }

    public void Restart(double hours)
    {
        Game.Restart();
        Game.Pass(TimeSpan.FromHours(hours));
        Start();
    }

    /// <summary>Nothing comes along but what the servers hold.</summary>
    public void ChangeMachine()
    {
        Game.Dispose();
        Game = new();
        Start();
    }

    /// <summary>Servers answer in their own time.</summary>
    public void Until(Func<bool> test)
    {
        var limit = DateTime.UtcNow.AddSeconds(20);
        for (; !test() && DateTime.UtcNow < limit; Thread.Sleep(1))
            Game.Frames(1);
        Assert.True(test());
        Game.Frames(5);
    }

    public KVR_LoginResult SignIn()
    {
        var request = Login.SignInAsync(KVR_LoginConstants.PROVIDER_SERVICES);
        Until(() => request.IsCompleted);
        return request.Result;
    }

    /// <summary>What he reads on the page that the game has opened, wherever it leads.</summary>
    public string Browse() => WebUtility.HtmlDecode(Ask(Game.Links[^1]) ?? "");

    /// <summary>As another program would. Null if nobody answers.</summary>
    public string? Ask(string address)
    {
        var page = Task.Run(async () =>
        {
            using var browser = new HttpClient();
            try
            {
                using var answer = await browser.GetAsync(address);
                return $"{(int)answer.StatusCode} {await answer.Content.ReadAsStringAsync()}";
            }
            catch (HttpRequestException)
            {
                return null;
            }
        });
        Until(() => page.IsCompleted);
        return page.Result;
    }

    public void Dispose()
    {
        Game.Dispose();
        Copies.Dispose();
        Objects.Dispose();
        Server.Dispose();
        Network.Dispose();
    }
}
