namespace quillmoor.dailyquest.runtime;

/// <summary>Rewards of finished quests: plain, or all at once.</summary>
public sealed partial class DailyQuestManager
{
    /// <summary>Quests that wait for their reward.</summary>
    public int GetClaimableQuestsCount()
    {
        var count = 0;
        foreach (var quest in Today)
            if (quest.IsClaimable)
                count++;
        return count;
    }

    /// <summary>They in the order of the day: name, steps done, steps to do, what they bring.</summary>
    public List<(string Name, int Current, int Target, List<RewardData> Rewards)> GetClaimableQuestsInfo() =>
        Today
            .FindAll(static quest => quest.IsClaimable)
            .ConvertAll(quest =>
                (quest.QuestName, quest.CurrentTaskNumber, quest.TaskNumber, quest.RewardDatas)
            );

    void ClaimRewardNow(QuestDatas quest, int i1, DailyQuestUiAssigner dailyQuestUiAssigner)
    {
        var button = dailyQuestUiAssigner._Buttons.At(QuestEntryParts.Buttons.Claim)?.Object;
        // A second click finds it claimed, one on the day before finds it at its beginning.
        if (!quest.IsClaimable || !Give(quest.RewardDatas, 1, button, () => MarkClaimed(quest, i1)))
            return;
        ShowClaimed(dailyQuestUiAssigner, i1);
        ClaimReward(quest.RewardDatas, 1, button, DailyQuestClaimEventName);
        OnClaimButtonClicked.Raise();
        CheckNotifications();
        DestroyMultiplierWindow();
    }

    void MarkClaimed(QuestDatas quest, int index)
    {
        quest._Claimed = true;
        SaveQuestData(index, quest);
        // A video for it may still be on its way: nothing is left to multiply.
        if (promised?.Quest == quest)
            promised = null;
    }

    void ShowClaimed(DailyQuestUiAssigner? entry, int index)
    {
        if (!entry.Alive())
            return;
        entry._Objects.Show(QuestEntryParts.Objects.Claimed, true);
        entry._Buttons.At(QuestEntryParts.Buttons.Claim)?.Object.SetActive(false);
        ShowClaimAll();
        NewQuestOfferAfterClaimedCheck(entry, index);
    }

    /// <summary>
    /// Goods and mark reach the disk together or not at all, so that nothing is lost or paid twice. False:
    /// nothing has changed, and the player knows that he has to wait.
    /// </summary>
    bool Give(IReadOnlyList<RewardData> rewards, int times, SceneObject? from, Action mark)
    {
        if (Here.Items?.Inventory() is not { Ready: true } owned)
        {
            Log.Error("Inventory is null, please check KVR_InventoryInstance.", this);
            Here.Screens?.SpawnDefaultTextbox(
                NotReady.Key,
                2,
                localizationData: new(defaultValue: NotReady.DefaultValue)
            );
            return false;
        }
        DebugKVR.Log("Item Added 0:", Category);
        if (from.Alive() && FliesToCounter(rewards))
            KVR_RewardsScreenUIManager.WithoutScreen(Pay);
        else
            Pay();
        GiftNotice.Show(
            owned,
            rewards.Select(reward => (reward.RewardName, reward.RewardNumber * times))
        );
        return true;

        void Pay() =>
            PlayerPrefsKVR.Together(() =>
            {
                mark();
                foreach (var reward in rewards)
                {
                    var amount = reward.RewardNumber * times;
                    DebugKVR.Log($"Item Added1: {reward.RewardName} x{amount}", Category);
                    owned.AddItem(reward.RewardName, amount, from);
                    DebugKVR.Log($"Item Added2: {reward.RewardName} x{amount}", Category);
                }
            });
    }

    /// <summary>Then he sees where it goes, and no window has to say so.</summary>
    static bool FliesToCounter(IReadOnlyList<RewardData> rewards)
    {
        foreach (var reward in rewards)
            if (KVR_ItemDatabaseConfig.Instance?.GetItemCategory(reward.RewardName) != ItemCategory.Currency)
                return false;
        return true;
    }

    /// <summary>Tells everybody what was given.</summary>
    void ClaimReward(IReadOnlyList<RewardData> _RewardData, int times, SceneObject? position, string eventName)
    {
        Announce(_RewardData, times, position);
        ProgressRewardUpdate();
        Report(eventName);
        DebugKVR.Log("Log Claim Reward", Category);
    }

    void Announce(IReadOnlyList<RewardData> rewards, int times, SceneObject? from) =>
        OnClaimReward.Raise(
            (
                [.. rewards.Select(reward => reward.RewardName)],
                [.. rewards.Select(reward => reward.RewardNumber * times)],
                [.. rewards.Select(_ => from.OrNull()?.Position ?? default)]
            )
        );

    void Report(string eventName, string before = "")
    {
        if (_EnableAnalytics && KVR_Analytics.Instance.OrNull() is { } analytics)
            analytics.SendCustomEvent(
                analytics.FormatEventName(
                    DailyQuestGlobalEventName,
                    eventName,
                    FormattableString.Invariant($"{before}Level_{CurrentLevel}"),
                    null,
                    null
                )
            );
    }

    /// <summary>Gives the rewards of all finished quests, never multiplied.</summary>
    /// <returns>How many quests that were.</returns>
    public int ClaimAllCompletedQuests(out string errorMessage)
    {
        errorMessage = "";
        Say("Starting Claim All operation");
        var quests = Today;
        var failed = new List<string>();
        var ready = new List<int>();
        for (var i = 0; i < quests.Count; i++)
            if (!quests[i].IsClaimable)
                continue;
            else if (ValidateQuestData(quests[i]))
                ready.Add(i);
            else
                failed.Add(quests[i].QuestName + ": Invalid quest data");
        if (ready.Count == 0)
        {
            errorMessage = "No completed quests available to claim";
            return 0;
        }
        Say($"Found {ready.Count} completed quests ready to claim");

        List<RewardData> rewards = [.. ready.SelectMany(index => quests[index].RewardDatas)];
        if (!Give(rewards, 1, null, () => ready.ForEach(index => MarkClaimed(quests[index], index))))
        {
            errorMessage = "Some quests failed to claim: " + NotReady.DefaultValue;
            return 0;
        }
        Announce(rewards, 1, null);
        Say($"Claimed All Rewards:\n{Summary(rewards)}");
        CheckNotifications();
        ProgressRewardUpdate();
        CreateQuest();
        Report("ClaimAll", $"Count_{ready.Count}_");
        if (failed.Count > 0)
            errorMessage = "Some quests failed to claim: " + string.Join(", ", failed);
        Say($"Claim All completed. Successfully claimed: {ready.Count}, Failed: {failed.Count}");
        return ready.Count;
    }

    static string Summary(List<RewardData> rewards) =>
        string.Join(
            ", ",
            rewards
                .GroupBy(reward => reward.RewardName)
                .Select(same => $"{same.Sum(reward => reward.RewardNumber)}x {same.Key}")
        );
}
