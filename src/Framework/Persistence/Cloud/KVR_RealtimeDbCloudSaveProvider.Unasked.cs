namespace Duskline.Framework;

/// <summary>Saves that must not take newer progress away.</summary>
public sealed partial class KVR_RealtimeDbCloudSaveProvider
{
    /// <summary>What the service holds for a player, and its mark of it.</summary>
    sealed record Copy(long Number, string Content, string? Tag)
    {
        /// <summary>Null if there is none.</summary>
        public static Copy? Read(string text, string? tag = null)
        {
            if (text is "" or "null")
                return null;
            var document = Json.Read<RealtimeDbJsonSaveData>(text);
            var other = Json.Read<RealtimeDbSaveData>(text);
            return new(document.LastModified, document.SaveData + other.PlayerPrefData, tag);
        }
    }

    /// <summary>Looks first: a copy that this install does not know is left alone, and the player is asked.</summary>
    internal static void SaveUnasked(string userId, Action onComplete, Action<string> onFailed) =>
        Look(userId, onFailed, copy =>
        {
            if (AsksAbout(copy, userId))
            {
                onFailed(OtherCopy.Reason);
                return;
            }
            // The answer to the save before may have been lost; the next one could be, too.
            if (copy is not null)
                PlayerPrefsKVR.RememberSync(userId, copy.Number);
            var tag = copy is null ? None : copy.Tag;
            new KVR_RealtimeDbCloudSaveProvider(tag).SaveDataForCloud(userId, null, onComplete, onFailed);
        });

    internal static void LookForOther(string userId, Action onComplete, Action<string> onFailed) =>
        Look(userId, onFailed, copy =>
        {
            AsksAbout(copy, userId);
            onComplete();
        });

    static bool AsksAbout(Copy? copy, string userId)
    {
        if (copy is null || PlayerPrefsKVR.KnowsCopy(userId, copy.Number))
            return false;
        OtherCopy.Ask(userId, copy.Number, copy.Tag);
        return true;
    }

    static void Look(string userId, Action<string>? onFailed, Action<Copy?> use) =>
        _ = Request(
            "look",
            userId,
            WebMethod.Get,
            null,
            onFailed,
            answer => use(Copy.Read(answer.Text, answer.Header("ETag")))
        );

    Task Send(string what, string userId, string body, long number, Action<string>? onFailed, Action done)
    {
        PlayerPrefsKVR.RememberSending(userId, number);
        return Request(what, userId, WebMethod.Put, body, onFailed, _ => Arrived(), onlyTag, changed: LookAgain);

        void Arrived()
        {
            PlayerPrefsKVR.RememberSync(userId, number);
            done();
        }

        void LookAgain() =>
            Look(userId, onFailed, copy =>
            {
                // The connection broke, and the same save went out twice.
                if (copy is not null && copy.Content == Copy.Read(body)?.Content)
                {
                    Arrived();
                    return;
                }
                // Another machine was faster, by less than this took. Its number may even be the same.
                PlayerPrefsKVR.ForgetCopies();
                if (copy is not null)
                    OtherCopy.Ask(userId, copy.Number, copy.Tag);
                onFailed?.Invoke(OtherCopy.Reason);
            });
    }
}
