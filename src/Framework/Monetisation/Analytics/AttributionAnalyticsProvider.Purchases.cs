using System.Text.Json.Nodes;
using Parameters = System.Collections.Generic.IReadOnlyDictionary<string, object?>;

namespace Duskline.Framework;

/// <summary>Purchases, with the proof that the store gave. No line of the log ever holds one.</summary>
public sealed partial class AttributionAnalyticsProvider
{
    /// <summary>What a store's wrapped receipt holds.</summary>
    sealed class StoreReceipt
    {
        public string Data = "",
            Signature = "",
            TransactionId = "";
        public readonly Dictionary<string, object?> Extras = [];
    }

    public void SendIAPEvent(string currency, string itemId, float price, Parameters? extraParameters) =>
        Send("purchase", extraParameters, ("currency", currency), ("item_id", itemId), ("price", price));

    public void SendIAPEvent(
        string currency,
        string itemId,
        float price,
        string receipt,
        string transactionId,
        string signature,
        Parameters? extraParameters
    ) => Try("purchase", service =>
        {
            if (receipt?.Contains("\"Payload\"", StringComparison.Ordinal) == true)
                if (ParseStoreReceipt(receipt) is { } parsed)
                {
                    receipt = parsed.Data;
                    extraParameters = Merge(parsed.Extras, extraParameters);
                    transactionId = parsed.TransactionId != "" ? parsed.TransactionId : transactionId;
                    signature = parsed.Signature != "" ? parsed.Signature : signature;
                }
                else
                    Config.DebugLogWarning($"{Who}: the receipt cannot be read and is sent as it is.");
            SendSale(
                service,
                (currency, itemId, price),
                (receipt ?? "", transactionId ?? "", signature ?? ""),
                extraParameters
            );
        });

    void SendSale(
        EventService service,
        (string Currency, string Item, float Price) sale,
        (string Receipt, string Transaction, string Signature) proof,
        Parameters? extras
    )
    {
        string Extra(string name) => NumberText.Of(extras?.GetValueOrDefault(name)) ?? "";
        var transaction = new JsonObject
        {
            ["product_id"] = sale.Item,
            ["currency"] = sale.Currency,
            ["quantity"] = 1,
            // In decimals: 4.99 would become 4.989999771118164.
            ["price"] = JsonValue.Create((decimal)sale.Price),
        };
        switch (Config.attributionAppStoreType)
        {
            case AttributionAppStore.GooglePlay:
                foreach (
                    var (name, text) in new[]
                    {
                        ("purchase data", proof.Receipt),
                        ("signature", proof.Signature),
                    }
                )
                    if (text == "")
                        Config.DebugLogError($"{Who}: without its {name} the transaction will be rejected.");
                transaction["kind"] = "google_play_transaction";
                transaction["transaction_id"] = proof.Transaction;
                transaction["purchase_data"] = proof.Receipt;
                transaction["signature"] = proof.Signature;
                break;
            case AttributionAppStore.Amazon:
                transaction["kind"] = "amazon_transaction";
                transaction["receipt_id"] = Extra("receiptId") is { Length: > 0 } id ? id : proof.Transaction;
                transaction["user_id"] = Extra("userId");
                break;
            default:
                Config.DebugLogWarning(
                    $"Unknown app store type: {Config.attributionAppStoreType}. Using custom event."
                );
                SendIAPEvent(sale.Currency, sale.Item, sale.Price, extras);
                return;
        }
        service.Add(transaction);
        Config.DebugLog($"{Who}: sale of {sale.Item}, {sale.Currency} {NumberText.Of(sale.Price)}");
    }

    /// <summary>The same from the store's own wrapping alone.</summary>
    public void SendIAPEventFromStoreReceipt(
        string currency,
        string itemId,
        float price,
        string storeReceipt,
        Parameters? extraParameters
    ) => Try("purchase", _ =>
        {
            if (ParseStoreReceipt(storeReceipt) is { } parsed)
                SendIAPEvent(
                    currency,
                    itemId,
                    price,
                    parsed.Data,
                    parsed.TransactionId,
                    parsed.Signature,
                    Merge(parsed.Extras, extraParameters)
                );
            else
            {
                Config.DebugLogError($"{Who}: the receipt cannot be read. A named event is sent instead.");
                SendIAPEvent(currency, itemId, price, extraParameters);
            }
        });

    /// <summary>Null for what is no such receipt; the log says why.</summary>
    StoreReceipt? ParseStoreReceipt(string receipt)
    {
        try
        {
            var tree = Json.Tree(receipt);
            var payload = tree["Payload"];
            if (!payload.Exists)
                return Refuse("the payload field is missing");
            var parsed = new StoreReceipt { TransactionId = tree["TransactionID"].Text };
            switch (tree["Store"].Text)
            {
                case "GooglePlay":
                    (parsed.Data, parsed.Signature) = (payload["json"].Text, payload["signature"].Text);
                    return parsed.Data != "" && parsed.Signature != ""
                        ? parsed
                        : Refuse("Google Play payload missing json or signature");
                case "AppleAppStore" or "MacAppStore":
                    parsed.Data = payload.Text;
                    return parsed;
                case "AmazonApps" or "AmazonAppStore" or "Amazon":
                    if (!payload.Members.Any())
                        return Refuse("Failed to parse Amazon payload");
                    parsed.Data = payload.Text;
                    var (id, user) = (payload["receiptId"].Text, payload["userId"].Text);
                    if (user == "")
                        user = payload["amazonUserId"].Text;
                    if (id != "")
                        parsed.Extras["receiptId"] = parsed.TransactionId = id;
                    if (user != "")
                        parsed.Extras["userId"] = user;
                    return parsed;
                case var store:
                    Config.DebugLogWarning($"Unknown store type: {store}");
                    return null;
            }
        }
        catch (System.Text.Json.JsonException)
        {
            // Its message could quote the receipt.
            return Refuse("it is no JSON");
        }

        StoreReceipt? Refuse(string why)
        {
            Config.DebugLogError($"{Who}: parsing the receipt failed: {why}");
            return null;
        }
    }
}
