using System.Net.Sockets;
using Duskline.Tests;

// Plays all servers that the game can talk to, until Ctrl+C.
int port = LoopbackServer.FreePort();
MailServer? post = null;
while (post is null)
    try
    {
        // It has no paths to tell it from the others, so it has the next port.
        post = new(port + 1);
    }
    catch (SocketException)
    {
        port = LoopbackServer.FreePort();
    }
var home = $"http://127.0.0.1:{port}/";
using var social = new AccountServer(home + "social/") { Asks = true };
using var accounts = new AccountServer(home, social) { Asks = true };
using var copies = new CloudServer(accounts, home + "copies/");
using var objects = new ObjectServer(accounts, home + "store/");
using var values = new ValueServer(
    """
    {
      "newsData": { "Values": [{ "Version": "0.1.0", "Dates": "24/12/2026", "Title": "A served piece of news",
        "Description": "It came from your own machine.", "Rewards": [{ "RewardName": "Money", "RewardValue": 5 }] }] },
      "RemoteGamesJson": { "games": [
        { "Title": "Harbour at Noon", "Description": "Load the ships before the tide turns.", "Url": "https://example.com/",
          "ImageUrl": "PICTURE" },
        { "Title": "Night Shift", "Description": "One lighthouse, one lamp, one storm.", "Url": "https://example.com/" }] }
    }
    """.Replace("PICTURE", home + "picture/"),
    home + "values/"
);
using var picture = new FileServer("art/pictures/fight.jpg", home + "picture/");

// The mail client trusts the system's roots, and those of this file.
var root = Path.Combine(Path.GetTempPath(), $"duskline-test-root-{port}.pem");
File.WriteAllText(root, post.RootAsText);
post.Taken += mail => Console.WriteLine($"\nMail to {mail.To}: {mail.Subject}\n{mail.Body}");

Console.WriteLine($"SSL_CERT_FILE={root} ./play --services {home.TrimEnd('/')}");
using var end = new ManualResetEventSlim();
Console.CancelKeyPress += (_, asked) =>
{
    asked.Cancel = true;
    end.Set();
};
end.Wait();
File.Delete(root);
post.Dispose();
