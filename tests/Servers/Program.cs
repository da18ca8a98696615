using Duskline.Tests;

// Plays all servers that the game can talk to, until Ctrl+C.
var home = $"http://127.0.0.1:{LoopbackServer.FreePort()}/";
using var accounts = new AccountServer(home) { Asks = true };
using var social = new AccountServer(home + "social/") { Asks = true };
using var copies = new CloudServer(accounts, home + "copies/");
using var values = new ValueServer("{}", home + "values/");

Console.WriteLine($"./play --services {home.TrimEnd('/')}");
using var end = new ManualResetEventSlim();
Console.CancelKeyPress += (_, _) => end.Set();
AppDomain.CurrentDomain.ProcessExit += (_, _) => end.Set();
end.Wait();
