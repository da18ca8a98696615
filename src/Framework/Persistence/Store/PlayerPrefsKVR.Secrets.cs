using System.Security.Cryptography;
using System.Text;

namespace Duskline.Framework;

/// <summary>
/// The protected form of a value, "digest:ciphertext", under keys that every install makes for itself.
/// </summary>
public static partial class PlayerPrefsKVR
{
    // Part of every stored name: another value here would orphan all players' progress.
    const string KeySalt = "Dusk1ine#KvrNames7";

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
}
