namespace Duskline.Game;

/// <summary>
/// What was dropped in the segment that the player is in. It is saved: starting the game again brings no
/// second stock of loot.
/// </summary>
public sealed partial class RewardsManager
{
    const string ActiveVisitEnvIdKey = "Rewards_ActiveVisitEnvId";
    const string VisitTrackedItemsPrefix = "Rewards_VisitTrackedItems_";
    const char TrackedItemsSeparator = '|';

    public static string GetRewardGivenKey(string envId, string itemName) =>
        $"RewardGiven_{envId}_{itemName}";

    public static string GetVisitTrackedItemsKey(string envId) => VisitTrackedItemsPrefix + envId;

    static int Given(string envId, string itemName) =>
        PlayerPrefsKVR.GetInt(GetRewardGivenKey(envId, itemName), 0);

    static void Record(string envId, string itemName, int quantity)
    {
        EnsureVisitState(envId);
        PlayerPrefsKVR.SetInt(GetRewardGivenKey(envId, itemName), Given(envId, itemName) + quantity);
        var key = GetVisitTrackedItemsKey(envId);
        var known = PlayerPrefsKVR.GetString(key, "");
        if (string.IsNullOrWhiteSpace(known))
            PlayerPrefsKVR.SetString(key, itemName);
        else if (!known.Split(TrackedItemsSeparator).Contains(itemName))
            PlayerPrefsKVR.SetString(key, known + TrackedItemsSeparator + itemName);
    }

    /// <summary>
    /// The road is built anew, and those who dropped something come again: what he left hanging waits with them.
    /// </summary>
    internal static void TakeBack()
    {
        List<InGameShootable> finds = [];
        World.FindAll(finds);
        var here = PlayerPrefsKVR.GetString(ActiveVisitEnvIdKey, "");
        foreach (var find in finds)
        {
            if (!find.Object.Active || find.isShot || find.currentItem is not { } item)
                continue;
            if (find.droppedIn == here)
                PlayerPrefsKVR.SetInt(
                    GetRewardGivenKey(here, item.Name),
                    Math.Max(0, Given(here, item.Name) - find.amountToAdd)
                );
            find.Object.SetActive(false);
        }
    }

    static void EnsureVisitState(string currentId)
    {
        var stored = PlayerPrefsKVR.GetString(ActiveVisitEnvIdKey, "");
        if (string.Equals(stored, currentId, StringComparison.OrdinalIgnoreCase))
            return;
        if (!string.IsNullOrWhiteSpace(stored))
            ClearVisitData(stored);
        PlayerPrefsKVR.SetString(ActiveVisitEnvIdKey, currentId);
    }

    static void ClearVisitData(string envId)
    {
        var key = GetVisitTrackedItemsKey(envId);
        var known = PlayerPrefsKVR.GetString(key, "");
        if (string.IsNullOrWhiteSpace(known))
            return;
        foreach (var name in known.Split(TrackedItemsSeparator))
            if (!string.IsNullOrWhiteSpace(name))
                PlayerPrefsKVR.DeleteKey(GetRewardGivenKey(envId, name));
        PlayerPrefsKVR.DeleteKey(key);
    }
}
