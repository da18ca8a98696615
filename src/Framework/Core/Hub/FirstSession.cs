namespace quillmoor.bridge;

/// <summary>
/// Whether the player has started the game for the first time. Decided once per start, so that the hub and
/// the adverts always agree.
/// </summary>
public static class FirstSession
{
    const string Key = "KVR_FirstSession";
    static bool? isFirst;

    public static bool IsFirst
    {
        get
        {
            if (isFirst is null)
            {
                isFirst = !Prefs.Has(Key);
                Prefs.SetInt(Key, isFirst.Value ? 1 : 0);
            }
            return isFirst.Value;
        }
    }

    [OnReset]
    static void Forget() => isFirst = null;
}
