using quillmoor.dailyquest.runtime;

namespace Duskline.Framework;

/// <summary>
/// The orders of every day and those that can take the place of one. The quest manager keeps the player's
/// progress in these very records while the game runs.
/// </summary>
public sealed class KVR_DailyQuestData : Asset
{
    /// <summary>One table for each quest day; after the last comes the first again.</summary>
    public List<TypeDailyQuest> _typeDailyQuests = [];

    /// <summary>How many <see cref="SelectRandomQuest"/> draws.</summary>
    public int RandomQuestNumber = 15;

    /// <summary>One of these comes for an order that the player changes.</summary>
    public List<QuestDatas> RandomNewQuestData = [];

    /// <summary>What these orders can ask for; none: what the game itself counts.</summary>
    public DeedList? Deeds;

    /// <summary>Orders that nobody can fulfil, and rewards that nobody would get.</summary>
    protected override IEnumerable<Fault> FindFaults()
    {
        var deeds = (Deeds ?? Assets.Load<DeedList>("quests/deeds/Game"))?.Deeds ?? [];
        var items = Assets.All<KVR_Item>().ConvertAll(item => item.Name);
        foreach (var quest in _typeDailyQuests.SelectMany(day => day.QuestDatas).Concat(RandomNewQuestData))
        {
            if (!deeds.Contains(quest.QuestName))
                yield return new($"nobody counts the deed '{quest.QuestName}'", quest.QuestName, deeds);
            if (quest.TaskNumber <= 0)
                yield return new($"'{quest.QuestName}' needs a TaskNumber above 0", quest.QuestName);
            foreach (var reward in quest.RewardDatas)
                if (!items.Contains(reward.RewardName))
                    yield return new($"no item '{reward.RewardName}'", reward.RewardName, items);
        }
    }

    /// <summary>Fills the replacements anew from all days; the same order may come more than once.</summary>
    public void SelectRandomQuest()
    {
        RandomNewQuestData.Clear();
        var days = _typeDailyQuests.FindAll(day => day.QuestDatas.Count > 0);
        for (var i = 0; i < RandomQuestNumber && days.Count > 0; i++)
        {
            var day = days[World.Random.Range(0, days.Count)].QuestDatas;
            RandomNewQuestData.Add(day[World.Random.Range(0, day.Count)]);
        }
    }
}
