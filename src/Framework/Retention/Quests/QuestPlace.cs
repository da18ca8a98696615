using quillmoor.dailyquest.runtime;

namespace Duskline.Framework;

/// <summary>The quests' place on a page: they are there while the page is seen.</summary>
public sealed class QuestPlace : Component
{
    public string QuestName = "DailyQuest";

    DailyQuestManager? manager;

    protected override void OnEnable() => Run(Open());

    IEnumerator<Wait> Open()
    {
        // The menu makes its pages early, and puts them to sleep in the same frame.
        yield return Wait.Frame;
        if (!manager.Alive())
            manager = DailyQuestManager.Find(QuestName);
        if (!manager.Alive())
            yield break;
        yield return Wait.Until(() => !manager.Alive() || manager.IsInitialized);
        if (!manager.Alive())
            yield break;
        manager.QuestWindowParent = Object;
        manager.CreateQuestWindow();
    }

    protected override void OnDisable() => manager.OrNull()?.CloseQuestWindow();
}
