namespace quillmoor.support.runtime;

/// <summary>The newest pieces of news, as many as it has lines. A tap opens one.</summary>
public sealed class NewsCard : Component
{
    public List<NewsLine> Lines = [];

    protected override void OnEnable()
    {
        KVR_SupportManager.NewsChanged += Show;
        Show();
    }

    protected override void OnDisable() => KVR_SupportManager.NewsChanged -= Show;

    void Show()
    {
        var newest = Newest();
        for (int i = 0; i < Lines.Count; i++)
        {
            Lines[i].Object.SetActive(i < newest.Count);
            if (i >= newest.Count)
                continue;
            var (list, entry) = newest[i];
            Lines[i].Show(entry, () => Open(list, entry));
        }
    }

    void Open(KVR_UpdatePopup list, KVR_UpdatePopupValues entry) =>
        NewsWindow.Open(KVR_SupportManager.Instance.OrNull()?.AR_UpdatePopup ?? default, list, entry, asker: Object);

    /// <summary>Of one day, what was written last is the newest.</summary>
    static List<(KVR_UpdatePopup List, KVR_UpdatePopupValues Entry)> Newest()
    {
        var all = new List<(KVR_UpdatePopup List, KVR_UpdatePopupValues Entry)>();
        if (KVR_UpdatePopupManager.Load() is { } news)
            foreach (var list in (KVR_UpdatePopup?[])[news.UpdateContent, news.NewMails])
            foreach (var entry in list?.Values ?? [])
                all.Add((list!, entry));
        all.Reverse();
        return
        [
            .. all.OrderByDescending(one => KVR_UpdateSpawner.DateOf(one.Entry.Dates) ?? DateTime.MinValue),
        ];
    }
}
