using System.Globalization;

namespace Duskline.Framework;

/// <summary>
/// Which copies with the service this install has written or read. Only those may be replaced unasked: every other
/// one may hold weeks of progress from another machine.
/// </summary>
public static partial class PlayerPrefsKVR
{
    // All three stay on this machine. The numbers are compared for being equal only, so no clock has to be right.
    const string SyncedUserKey = "kvr_synced_user";
    const string SyncedCopyKey = "kvr_synced_copy";
    const string SentCopyKey = "kvr_sent_copy";

    /// <summary>
    /// The service had a copy of his, and nothing more may be stored over it until the game starts anew: managers
    /// still hold the old amounts and would write them back.
    /// </summary>
    static bool isRestored;

    /// <summary>Whether this install has saved to or loaded from this user's copy before.</summary>
    public static bool HasSyncedWithCloud(string userId) =>
        userId != "" && GetString(SyncedUserKey, "") == userId && HasKey(SyncedCopyKey);

    internal static bool KnowsCopy(string userId, long number)
    {
        var text = TextOf(number);
        return GetString(SyncedUserKey, "") == userId
            && (GetString(SyncedCopyKey, "") == text || GetString(SentCopyKey, "") == text);
    }

    /// <summary>
    /// Seconds since 1970 as a rule, but above that of the copy it replaces: two in one second would pass for one.
    /// </summary>
    internal static long NumberOfNextCopy(string userId)
    {
        long now = World.Clock.GetUtcNow().ToUnixTimeSeconds();
        if (GetString(SyncedUserKey, "") != userId)
            return now;
        return Math.Max(now, Math.Max(Known(SyncedCopyKey), Known(SentCopyKey)) + 1);

        static long Known(string key) => long.TryParse(GetString(key, ""), out long number) ? number : 0;
    }

    /// <summary>Before it leaves: its answer may be lost, and the copy be there all the same.</summary>
    internal static void RememberSending(string userId, long number)
    {
        Together(() =>
        {
            if (GetString(SyncedUserKey, "") != userId)
                ForgetCopies();
            SetString(SyncedUserKey, userId);
            SetString(SentCopyKey, TextOf(number));
        });
        Save();
    }

    internal static void RememberSync(string userId, long number) =>
        Together(() =>
        {
            SetString(SyncedUserKey, userId);
            SetString(SyncedCopyKey, TextOf(number));
            DeleteKey(SentCopyKey);
        });

    /// <summary>
    /// Also once progress was damaged: the copy may be all that is left, and the next save by itself asks about it.
    /// </summary>
    internal static void ForgetCopies()
    {
        DeleteKey(SyncedCopyKey);
        DeleteKey(SentCopyKey);
    }

    static string TextOf(long number) => number.ToString(CultureInfo.InvariantCulture);

    /// <summary>Takes a copy over, whole or not at all.</summary>
    internal static bool Restore(string userId, long number, Func<bool> import) =>
        Restore(import, () => RememberSync(userId, number));

    /// <summary>The same from elsewhere: what the service holds is another copy then, to be asked about.</summary>
    internal static bool Restore(Func<bool> import) => Restore(import, ForgetCopies);

    /// <exception cref="IOException">The disk doesn't take it; the progress here is as it was.</exception>
    static bool Restore(Func<bool> import, Action remember)
    {
        bool wasRestored = isRestored;
        var before = UseJson ? Json.Copy() : null;
        isRestored = false;
        bool taken = false;
        try
        {
            Together(() =>
            {
                taken = import();
                if (taken)
                    remember();
            });
        }
        finally
        {
            isRestored = taken || wasRestored;
        }
        if (!taken || Save())
            return taken;
        if (before is not null)
        {
            Json.PutBack(before);
            isRestored = wasRestored;
        }
        throw new IOException("The disk refuses the copy.");
    }
}
