using System.Globalization;
using System.Text;

namespace quillmoor.support.runtime;

/// <summary>What stands in the mail: his words, a number to find him by, and what helps to find the fault.</summary>
public sealed partial class KVR_EmailSender
{
    /// <summary>
    /// Everything that isn't ours: in the mail program of whoever reads it, marks could load pictures or fake the
    /// lines below.
    /// </summary>
    static string Safe(string? text) =>
        (text ?? "")
            .Replace("&", "&amp;")
            .Replace("<", "&lt;")
            .Replace(">", "&gt;")
            .Replace("\"", "&quot;")
            .Replace("\r", "")
            .Replace("\n", "<br>");

    static string BodyOf(string email, string message, string project, string userId, string supportId)
    {
        bool isAndroid = OperatingSystem.IsAndroid(),
            isIos = OperatingSystem.IsIOS();
        (project, userId, email) = (Safe(project), Safe(userId), Safe(email));
        return $"Support Request for :{project} <br> Sender Email: {email} <br> <br>{Safe(message)}"
            + $" <br><br> User ID: #{userId} <br> User Email: {email}"
            + GetExtendedDiagnostics()
            + $"<br><br>-----<br><b>Basic Info</b><br>Support ID: {supportId} <br>"
            + $"Platform: {Device.Platform} (IsAndroid: {isAndroid}, IsiOS: {isIos}) <br>"
            + $"App Version: {Safe(App.Version)} <br>Bundle ID: {Safe(App.Identifier)}"
            + $" <br>Device Unique ID: {Safe(Device.Id)} <br>";
    }

    static string GetExtendedDiagnostics()
    {
        var lines = new StringBuilder();
        Say($"<br><br>---------- EXTENDED DIAGNOSTICS ----------");
        Say($"Device Name: {Safe(Device.Name)}<br>");
        Say($"Device Model: {Safe(Device.Model)}<br>");
        Say($"Graphics Device: {Safe(Device.Graphics)}<br>");
        Say($"Memory: {Device.Memory}MB<br>");
        Say($"Battery: {Device.Battery * 100}%<br>");
        if (KVR_GameSettings.Instance.OrNull() is { } hub)
            Say($"Global Level: {hub.globalLevelIndex}<br>");
        if (KVR_LoginManager.Instance.OrNull() is { IsSignedIn: true, CurrentUserId: { Length: > 0 } user })
            Say($"User ID: {Safe(user)}<br>");
        var usage = KVR_Analytics.Instance.OrNull();
        if (usage.Alive())
        {
            Say($"Total Playtime: {usage.Playtime():F0}s<br>");
            Say($"Season Time: {usage.SeasonTime():F0}s<br>");
        }
        if (KVR_Ads.Instance.OrNull() is { } videos)
        {
            Say($"Rewarded Ads Watched: {videos.GetRewardedAdsCount()}<br>");
            Say($"Interstitial Ads Shown: {videos.GetInterstitialAdsCount()}<br>");
        }
        if (usage.Alive())
            Say($"Season Count: {usage.SeasonCount()}<br>");
        if (KVR_IAP.Instance.OrNull() is { } shop)
            Say($"Total IAP Count: {shop.GetIAPCount()}<br>");
        if (KVR_InventoryInstance.Instance.OrNull()?.Inventory() is { Items: { } items })
        {
            Say($"----- INVENTORY -----<br>");
            foreach (var (key, entry) in items)
                if (entry is not null)
                    Say(
                        $"{Safe(entry.kvrItem?.Name is { Length: > 0 } name ? name : key)}: {entry.quantity}<br>"
                    );
        }
        Say($"---------------------------------<br>");
        return lines.ToString();

        void Say(FormattableString line) =>
            lines.Append(line.ToString(CultureInfo.InvariantCulture)).Append('\n');
    }

    /// <summary>Short enough to be read out, and the same in every mail from this machine.</summary>
    static string BuildSupportId() =>
        SupportIdOf(
            OperatingSystem.IsAndroid() ? 'A'
                : OperatingSystem.IsIOS() ? 'I'
                : 'O',
            Device.Id
        );

    internal static string SupportIdOf(char platform, string? device) =>
        FormattableString.Invariant($"{platform}-{Fnv1aHash32(device ?? "unknown") % 1_000_000_000:D9}");

    /// <summary>Letter by letter, not byte by byte.</summary>
    internal static uint Fnv1aHash32(string text)
    {
        uint hash = 2166136261;
        foreach (char letter in text)
            hash = (hash ^ letter) * 16777619;
        return hash;
    }
}
