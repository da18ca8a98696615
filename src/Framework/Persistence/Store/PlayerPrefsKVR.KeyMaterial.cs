using System.Security.Cryptography;

namespace Duskline.Framework;

/// <summary>The keys of this install, and what happens when they are gone.</summary>
public static partial class PlayerPrefsKVR
{
    const string KeyName = "KVR_Sec_Key";
    const string IVName = "KVR_Sec_IV";
    const string HMACKeyName = "KVR_Sec_HMAC_Key";

    /// <summary>
    /// A digest over the other three. One wrong character in them would still open some values, to wrong numbers.
    /// </summary>
    const string CheckName = "KVR_Sec_Check";
    const int CheckLength = 36;

    // Made anew in this order: from the first one on no old value opens any more, even if the game is killed
    // before the others are there.
    static readonly string[] keyNames = [HMACKeyName, KeyName, IVName, CheckName];

    sealed record Material(byte[] Key, byte[] IV, byte[] HMACKey);

    static Material? material;

    /// <summary>New ones that the disk has not taken yet.</summary>
    static Material? unkept;
    static bool areKeysForeign;

    /// <summary>
    /// The key storage is locked and this install's progress with it. That stays so until the game starts anew:
    /// what it makes up meanwhile must never be saved over the real progress.
    /// </summary>
    static bool AreKeysOutOfReach
    {
        get
        {
            if (material is not null || !IsProtected)
                return false;
            if (forThisRun is not null)
                return true;
            material = FindOrMakeKeys();
            if (material is not null)
                return false;
            forThisRun = JsonStore.WithoutFile();
            Log.Error(
                areKeysForeign
                    ? "PlayerPrefsKVR: The progress belongs to another account or machine. The game begins anew "
                        + "and saves nothing until the player decides."
                    : "PlayerPrefsKVR: The key storage is locked. The game begins anew and saves nothing; the "
                        + "progress is back once the storage is open when the game starts."
            );
            return true;
        }
    }

    /// <summary>Null while they may exist but cannot be read.</summary>
    static Material? FindOrMakeKeys()
    {
        var texts = new Dictionary<string, string?>();
        bool isOneForeign = false;
        foreach (var name in keyNames)
        {
            var answer = ProtectedKeys.Read(name);
            if (answer.State == KeyState.Unavailable)
                return null;
            isOneForeign |= answer.State == KeyState.Foreign;
            texts[name] = answer.Text;
        }
        // Beside others that open, one that doesn't is harmed.
        areKeysForeign = isOneForeign && texts.Values.All(text => text is null);
        if (areKeysForeign)
            return null;
        if (
            FindKey(KeyName, 16, texts) is { } key
            && FindKey(IVName, 16, texts) is { } iv
            && FindKey(HMACKeyName, 32, texts) is { } hmacKey
        )
        {
            var found = new Material(key, iv, hmacKey);
            var check = CheckOf(found);
            if (texts[CheckName] == check)
                return found;
            // Older versions had none. One that is harmed itself says nothing about the others.
            if (!IsWholeCheck(texts[CheckName]))
            {
                Keep(CheckName, check);
                return found;
            }
        }
        if (texts.Values.All(text => text is null))
            return MakeKeys();
        Log.Warning("PlayerPrefsKVR: The keys of the progress are not whole. They are put aside.");
        return PutKeysAside() ? MakeKeys() : null;
    }

    static byte[]? FindKey(string name, int length, Dictionary<string, string?> texts)
    {
        if (Decode(texts[name], length) is { } known)
            return known;
        // Older versions kept the keys among the preferences.
        var older = Prefs.GetText(name);
        if (Decode(older, length) is not { } moved)
            return null;
        if (Keep(name, older))
        {
            Prefs.Delete(name);
            Prefs.Save();
        }
        return moved;
    }

    static Material? MakeKeys()
    {
        unkept = new Material(
            RandomNumberGenerator.GetBytes(16),
            RandomNumberGenerator.GetBytes(16),
            RandomNumberGenerator.GetBytes(32)
        );
        var made = unkept;
        // The file's writer tries again until the disk takes them; the preference store has nobody who would.
        return KeepKeys() || Settings is { SaveJson: true } ? made : null;
    }

    /// <summary>False while the disk refuses them. Without them nobody could open a stored value again.</summary>
    static bool KeepKeys()
    {
        // Somebody has emptied the data folder while he played.
        if (material is { } inUse && !Array.TrueForAll(keyNames, ProtectedKeys.IsKept))
            unkept = inUse;
        if (unkept is not { } made)
            return true;
        bool areKept =
            Keep(HMACKeyName, Convert.ToBase64String(made.HMACKey))
            && Keep(KeyName, Convert.ToBase64String(made.Key))
            && Keep(IVName, Convert.ToBase64String(made.IV))
            && Keep(CheckName, CheckOf(made));
        if (areKept)
            unkept = null;
        return areKept;
    }

    /// <summary>
    /// With them somebody may still open the copy of the store that is kept. False if one stays in its place.
    /// </summary>
    static bool PutKeysAside()
    {
        var kept = FormattableString.Invariant($".{DateTime.UtcNow:yyyyMMdd-HHmmss-fff}.kept");
        return keyNames.All(name => ProtectedKeys.Rename(name, name + kept));
    }

    /// <summary>
    /// Puts progress that can never be opened here aside, with its keys: from the next start on the player is a new
    /// one. False if the disk refuses.
    /// </summary>
    public static bool StartAnew()
    {
        // The store first: without its keys it would pass for a damaged one.
        if (!IsProgressForeign || !JsonStore.PutAside() || !PutKeysAside())
            return false;
        PutTravellingAside();
        return true;
    }

    static bool Keep(string name, string text) =>
        ProtectedKeys.Write(name, text) && ProtectedKeys.Read(name).Text == text;

    static byte[]? Decode(string? text, int length)
    {
        var bytes = new byte[length + 2];
        return
            !string.IsNullOrEmpty(text)
            && Convert.TryFromBase64String(text, bytes, out int written)
            && written == length
            ? bytes[..length]
            : null;
    }

    static string CheckOf(Material keys)
    {
        var digest = SHA256.HashData([.. keys.Key, .. keys.IV, .. keys.HMACKey]);
        return Convert.ToBase64String([.. digest, .. SHA256.HashData(digest)[..4]]);
    }

    /// <summary>Its last four bytes vouch for the others.</summary>
    static bool IsWholeCheck(string? text) =>
        Decode(text, CheckLength) is { } check
        && SHA256.HashData(check[..32]).AsSpan(0, 4).SequenceEqual(check.AsSpan(32));
}
