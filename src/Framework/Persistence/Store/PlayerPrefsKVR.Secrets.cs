using System.Security.Cryptography;
using System.Text;

namespace Duskline.Framework;

/// <summary>
/// The protected form of a value, "digest:ciphertext", under keys that every install makes for itself.
/// </summary>
public static partial class PlayerPrefsKVR
{
    const string KeyName = "KVR_Sec_Key";
    const string IVName = "KVR_Sec_IV";
    const string HMACKeyName = "KVR_Sec_HMAC_Key";

    // Part of every stored name: another value here would orphan all players' progress.
    const string KeySalt = "Dusk1ine#KvrNames7";

    sealed record Material(byte[] Key, byte[] IV, byte[] HMACKey);

    static Material? material;

    static string ObfuscateKey(string key) =>
        Convert.ToBase64String(SHA256.HashData(Encoding.UTF8.GetBytes(key + KeySalt)));

    static string ComputeHMAC(byte[] cipherText) =>
        Convert.ToBase64String(HMACSHA256.HashData(material!.HMACKey, cipherText));

    static bool ValidateHMAC(byte[] cipherText, string digest) => ComputeHMAC(cipherText) == digest;

    static string Protect(string value)
    {
        var cipherText = KVR_AESEncryption.EncryptStringToBytes_AES(value, material!.Key, material.IV);
        return $"{ComputeHMAC(cipherText)}:{Convert.ToBase64String(cipherText)}";
    }

    /// <summary>Null when the text is not this install's own, or was altered.</summary>
    static string? Reveal(string stored)
    {
        if (material is null || !IsSecret(stored, out var digest, out var cipherText))
            return null;
        if (!ValidateHMAC(cipherText, digest))
            return null;
        try
        {
            return KVR_AESEncryption.DecryptStringFromBytes_AES(cipherText, material.Key, material.IV);
        }
        catch (CryptographicException)
        {
            return null;
        }
    }

    /// <summary>Whether the text has the form of a protected value, whoever signed it.</summary>
    static bool IsSecret(string stored, out string digest, out byte[] cipherText)
    {
        const int DigestLength = 44;
        digest = "";
        cipherText = [];
        if (stored.Length <= DigestLength + 1 || stored.IndexOf(':') != DigestLength)
            return false;
        digest = stored[..DigestLength];
        var rest = stored.AsSpan(DigestLength + 1);
        var bytes = new byte[rest.Length];
        if (!Convert.TryFromBase64Chars(rest, bytes, out int length) || length == 0 || length % 16 != 0)
            return false;
        cipherText = bytes[..length];
        return true;
    }

    // ---- The keys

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
            if (
                GetOrCreate(KeyName, 16) is { } key
                && GetOrCreate(IVName, 16) is { } iv
                && GetOrCreate(HMACKeyName, 32) is { } hmacKey
            )
            {
                material = new(key, iv, hmacKey);
                return false;
            }
            forThisRun = JsonStore.WithoutFile();
            Log.Error(
                "PlayerPrefsKVR: The key storage is locked. The game begins anew and saves nothing; the "
                    + "progress is back once the storage is open when the game starts."
            );
            return true;
        }
    }

    /// <summary>
    /// Only a key that is known to be absent is made anew: one that is merely out of reach still opens all
    /// progress.
    /// </summary>
    static byte[]? GetOrCreate(string name, int length)
    {
        var answer = ProtectedKeys.Read(name);
        if (answer.State == KeyState.Unavailable)
            return null;
        if (Decode(answer.Text, length) is { } known)
            return known;

        // Older versions kept the keys among the preferences.
        var older = Prefs.GetText(name);
        if (Decode(older, length) is { } moved)
        {
            if (Keep(name, older))
            {
                Prefs.Delete(name);
                Prefs.Save();
            }
            return moved;
        }
        var made = RandomNumberGenerator.GetBytes(length);
        return Keep(name, Convert.ToBase64String(made)) ? made : null;
    }

    static bool Keep(string name, string text) =>
        ProtectedKeys.Write(name, text) && ProtectedKeys.Read(name).Text == text;

    static byte[]? Decode(string? text, int length)
    {
        var bytes = new byte[length + 2];
        return !string.IsNullOrEmpty(text)
            && Convert.TryFromBase64String(text, bytes, out int written)
            && written == length
            ? bytes[..length]
            : null;
    }
}
