using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Duskline.Framework;

/// <summary>
/// The purchases whose goods the player has. A store reports each one until it is confirmed, also after a
/// crash: this list alone decides who has been paid.
/// </summary>
static class Deliveries
{
    const string Key = "KVR_IAP_Deliveries";

    /// <summary>Of the newest. Older ones have long been confirmed.</summary>
    const int MostKept = 100;

    sealed class Paid
    {
        public List<string> transactions = [];
    }

    /// <summary>
    /// The same however often a store reports an order. Of one that comes without a number the receipt tells it;
    /// without either it can't be told from the next one, and is blank.
    /// </summary>
    public static string NumberOf(string transactionId, string receipt) =>
        transactionId != "" || receipt == ""
            ? transactionId
            : Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(receipt)));

    public static bool Contains(string order) => Read().transactions.Contains(order);

    public static void Add(string order)
    {
        if (order == "")
            return;
        var paid = Read();
        paid.transactions.Add(order);
        paid.transactions.RemoveRange(0, Math.Max(0, paid.transactions.Count - MostKept));
        PlayerPrefsKVR.SetString(Key, Json.Write(paid));
    }

    static Paid Read()
    {
        var text = PlayerPrefsKVR.GetString(Key, "");
        try
        {
            return text == "" ? new() : Json.Read<Paid>(text);
        }
        catch (JsonException e)
        {
            KVR_IAPConfig.Instance?.DebugLogError($"The list of purchases cannot be read: {e.Message}");
            return new();
        }
    }
}
