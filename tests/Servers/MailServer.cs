using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Authentication;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;

namespace Duskline.Tests;

/// <summary>
/// Takes mail on this machine, over TLS only, and shows a certificate of its own root. Whoever "nobody@..." is, he has
/// no mailbox here.
/// </summary>
public sealed class MailServer : IDisposable
{
    public sealed record Mail(string From, string To, string Subject, string Body);

    readonly TcpListener listener;
    readonly X509Certificate2 root;
    readonly X509Certificate2 certificate;
    readonly List<Mail> mails = [];

    /// <summary>Takes the call and never says a word.</summary>
    public volatile bool IsSilent;

    /// <summary>What anybody has said as user and password, decoded.</summary>
    public volatile string Login = "";

    public event Action<Mail>? Taken;

    public int Port { get; }

    /// <param name="port">0 takes any that is free.</param>
    public MailServer(int port = 0)
    {
        using var rootKey = RSA.Create(2048);
        var own = new CertificateRequest(
            "CN=Test root",
            rootKey,
            HashAlgorithmName.SHA256,
            RSASignaturePadding.Pkcs1
        );
        own.CertificateExtensions.Add(new X509BasicConstraintsExtension(true, false, 0, true));
        own.CertificateExtensions.Add(new X509KeyUsageExtension(X509KeyUsageFlags.KeyCertSign, true));
        var now = TimeProvider.System.GetUtcNow();
        root = own.CreateSelfSigned(now.AddDays(-1), now.AddDays(2));
        using var key = RSA.Create(2048);
        var asked = new CertificateRequest(
            "CN=localhost",
            key,
            HashAlgorithmName.SHA256,
            RSASignaturePadding.Pkcs1
        );
        var names = new SubjectAlternativeNameBuilder();
        names.AddDnsName("localhost");
        asked.CertificateExtensions.Add(names.Build());
        using var signed = asked.Create(root, now.AddDays(-1), now.AddDays(1), [1, 2, 3, 4]);
        certificate = X509CertificateLoader.LoadPkcs12(
            signed.CopyWithPrivateKey(key).Export(X509ContentType.Pkcs12),
            null
        );
        listener = new(IPAddress.Loopback, port);
        listener.Start();
        Port = ((IPEndPoint)listener.LocalEndpoint).Port;
        _ = Task.Run(Serve);
    }

    public Mail[] Mails
    {
        get
        {
            lock (mails)
                return [.. mails];
        }
    }

    /// <summary>For programs that read their roots from a file.</summary>
    public string RootAsText => root.ExportCertificatePem();

    /// <summary>From now on this process trusts the server's root, and names and dates are still checked.</summary>
    public void LetTestsTrustIt()
    {
#pragma warning disable SYSLIB0014 // the mail client asks nobody else
        ServicePointManager.ServerCertificateValidationCallback = (_, shown, _, errors) =>
        {
            using var chain = new X509Chain
            {
                ChainPolicy =
                {
                    TrustMode = X509ChainTrustMode.CustomRootTrust,
                    RevocationMode = X509RevocationMode.NoCheck,
                },
            };
            chain.ChainPolicy.CustomTrustStore.Add(root);
            return (errors & ~SslPolicyErrors.RemoteCertificateChainErrors) == 0
                && chain.Build(X509CertificateLoader.LoadCertificate(shown!.GetRawCertData()));
        };
#pragma warning restore SYSLIB0014
    }

    async Task Serve()
    {
        try
        {
            while (true)
            {
                var caller = await listener.AcceptTcpClientAsync();
                _ = Talk(caller);
            }
        }
        catch (Exception closed) when (closed is SocketException or ObjectDisposedException) { }
    }

    async Task Talk(TcpClient caller)
    {
        using (caller)
            try
            {
                if (IsSilent)
                    await Task.Delay(Timeout.InfiniteTimeSpan, TimeProvider.System);
                await Listen(caller.GetStream());
            }
            catch (Exception gone)
                when (gone is IOException or AuthenticationException or ObjectDisposedException) { }
    }

    async Task Listen(Stream stream)
    {
        string from = "",
            to = "";
        await Say("220 here");
        while (await Hear() is { } line)
            switch (line.Split(' ')[0].ToUpperInvariant())
            {
                case "EHLO":
                    await Say("250-here");
                    await Say(stream is SslStream ? "250 AUTH LOGIN" : "250 STARTTLS");
                    break;
                case "STARTTLS":
                    await Say("220 go on");
                    var safe = new SslStream(stream);
                    await safe.AuthenticateAsServerAsync(certificate, false, SslProtocols.None, false);
                    stream = safe;
                    break;
                case "AUTH":
                    var user = line.Split(' ') is [_, _, var first] ? first : await Ask("334 VXNlcm5hbWU6");
                    var password = await Ask("334 UGFzc3dvcmQ6");
                    Login = $"{Decode(user)}:{Decode(password)}";
                    await Say("235 welcome");
                    break;
                case "MAIL" when stream is not SslStream:
                    await Say("530 not in the clear");
                    break;
                case "MAIL":
                    from = Address(line);
                    await Say("250 fine");
                    break;
                case "RCPT":
                    to = Address(line);
                    await Say(
                        to.StartsWith("nobody@", StringComparison.Ordinal) ? $"550 no {to} here" : "250 fine"
                    );
                    break;
                case "DATA":
                    await Say("354 go on");
                    Take(from, to, await HearMail());
                    await Say("250 taken");
                    break;
                case "QUIT":
                    await Say("221 bye");
                    return;
                default:
                    await Say("250 fine");
                    break;
            }

        async Task Say(string text)
        {
            await stream.WriteAsync(Encoding.ASCII.GetBytes(text + "\r\n"));
            await stream.FlushAsync();
        }

        async Task<string> Ask(string text)
        {
            await Say(text);
            return await Hear() ?? "";
        }

        async Task<string?> Hear()
        {
            var line = new StringBuilder();
            var letter = new byte[1];
            while (await stream.ReadAsync(letter) == 1)
            {
                if (letter[0] == '\n')
                    return line.ToString().TrimEnd('\r');
                line.Append((char)letter[0]);
            }
            return null;
        }

        async Task<List<string>> HearMail()
        {
            var lines = new List<string>();
            while (await Hear() is { } line and not ".")
                lines.Add(line.StartsWith('.') ? line[1..] : line);
            return lines;
        }
    }

    void Take(string from, string to, List<string> lines)
    {
        int end = lines.IndexOf("");
        var head = string.Join('\n', lines.Take(end)).Replace("\n ", " ");
        var body = string.Join('\n', lines.Skip(end + 1));
        if (head.Contains("base64", StringComparison.Ordinal))
            body = Decode(body);
        else if (head.Contains("quoted-printable", StringComparison.Ordinal))
            body = Unquote(body);
        var subject = head.Split('\n')
            .FirstOrDefault(line => line.StartsWith("Subject:", StringComparison.Ordinal));
        var mail = new Mail(from, to, subject?[9..] ?? "", body);
        lock (mails)
            mails.Add(mail);
        Taken?.Invoke(mail);
    }

    static string Address(string line) => line.Split('<', '>') is [_, var address, ..] ? address : "";

    static string Decode(string text) => Encoding.UTF8.GetString(Convert.FromBase64String(text));

    static string Unquote(string text)
    {
        text = text.Replace("=\n", "");
        var bytes = new List<byte>();
        for (int i = 0; i < text.Length; i++)
            if (text[i] == '=')
            {
                bytes.Add(Convert.ToByte(text.Substring(i + 1, 2), 16));
                i += 2;
            }
            else
                bytes.Add((byte)text[i]);
        return Encoding.UTF8.GetString([.. bytes]);
    }

    public void Dispose()
    {
        listener.Dispose();
        certificate.Dispose();
        root.Dispose();
    }
}
