using System.Security.Cryptography;
using System.Text;

namespace Duskline.Framework;

/// <summary>AES in CBC mode over texts and numbers.</summary>
public static class KVR_AESEncryption
{
    static readonly UTF8Encoding utf8 = new(false);

    /// <remarks>The empty text is a value like any other.</remarks>
    public static byte[] EncryptStringToBytes_AES(string? plainText, byte[]? Key, byte[]? IV)
    {
        if (plainText is null)
            throw new ArgumentNullException(nameof(plainText));
        using var aes = Cipher(Key, IV);
        return aes.EncryptCbc(utf8.GetBytes(plainText), aes.IV);
    }

    public static string DecryptStringFromBytes_AES(byte[]? cipherText, byte[]? Key, byte[]? IV)
    {
        if (cipherText is not { Length: > 0 })
            throw new ArgumentNullException(nameof(cipherText));
        using var aes = Cipher(Key, IV);
        return utf8.GetString(aes.DecryptCbc(cipherText, aes.IV));
    }

    public static byte[] EncryptIntToBytes_AES(int value, byte[]? Key, byte[]? IV) =>
        EncryptStringToBytes_AES(NumberText.Of(value), Key, IV);

    public static int DecryptIntFromBytes_AES(byte[]? cipherText, byte[]? Key, byte[]? IV) =>
        NumberText.TryInt(DecryptStringFromBytes_AES(cipherText, Key, IV), out int value)
            ? value
            : throw new FormatException("The decrypted text is no whole number.");

    public static byte[] EncryptFloatToBytes_AES(float value, byte[]? Key, byte[]? IV) =>
        EncryptStringToBytes_AES(NumberText.Of(value), Key, IV);

    public static float DecryptFloatFromBytes_AES(byte[]? cipherText, byte[]? Key, byte[]? IV) =>
        NumberText.TryFloat(DecryptStringFromBytes_AES(cipherText, Key, IV), out float value)
            ? value
            : throw new FormatException("The decrypted text is no number.");

    static Aes Cipher(byte[]? Key, byte[]? IV)
    {
        if (Key is not { Length: > 0 })
            throw new ArgumentNullException(nameof(Key));
        if (IV is not { Length: > 0 })
            throw new ArgumentNullException(nameof(IV));
        var aes = Aes.Create();
        aes.Key = Key;
        aes.IV = IV;
        return aes;
    }
}
