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
    static bool lockWasLogged;

    static string ObfuscateKey(string key) =>
        Convert.ToBase64String(SHA256.HashData(Encoding.UTF8.GetBytes(key + KeySalt)));

    static string ComputeHMAC(byte[] cipherText, Material keys) =>
        Convert.ToBase64String(HMACSHA256.HashData(keys.HMACKey, cipherText));

    /// <summary>Null while this install's keys cannot be reached.</summary>
    static string? Protect(string value)
    {
        if (GetOrCreateMaterial() is not { } keys)
            return null;
        var cipherText = KVR_AESEncryption.EncryptStringToBytes_AES(value, keys.Key, keys.IV);
        return $"{ComputeHMAC(cipherText, keys)}:{Convert.ToBase64String(cipherText)}";
    }

    /// <summary>Null when the text is not this install's own, or was altered.</summary>
    static string? Reveal(string stored)
    {
        if (!IsProtected(stored, out var digest, out var cipherText) || GetOrCreateMaterial() is not { } keys)
            return null;
        if (ComputeHMAC(cipherText, keys) != digest)
            return null;
        try
        {
            return KVR_AESEncryption.DecryptStringFromBytes_AES(cipherText, keys.Key, keys.IV);
        }
        catch (CryptographicException)
        {
            return null;
        }
    }

    /// <summary>Whether the text has the form of a protected value, whoever signed it.</summary>
    static bool IsProtected(string stored, out string digest, out byte[] cipherText)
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

    static Material? GetOrCreateMaterial()
    {
        if (material is not null)
            return material;
        if (
            GetOrCreate(KeyName, 16) is { } key
            && GetOrCreate(IVName, 16) is { } iv
            && GetOrCreate(HMACKeyName, 32) is { } hmacKey
        )
            return material = new(key, iv, hmacKey);
        if (!lockWasLogged)
            Log.Error(
                "PlayerPrefsKVR: The key storage is locked. Progress can be neither read nor saved until it opens."
            );
        lockWasLogged = true;
        return null;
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
