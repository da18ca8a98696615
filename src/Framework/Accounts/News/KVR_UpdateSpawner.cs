using System.Globalization;

namespace quillmoor.support.runtime;

/// <summary>The list of all news, by date.</summary>
public sealed class KVR_UpdateSpawner : Component
{
    const string DateFormat = "dd/MM/yyyy";

    /// <summary>One line; a <see cref="KVR_UpdateRewardSpawner"/> stands on it.</summary>
    public AssetRef<Template> AR_UpdateList;
    public SceneObject? UpdateListSpawnPoint;

    [State] public List<SceneObject> UpdateListCache = [];
    public KVR_UpdatePopupManager? UpdatePopupManager;

    /// <summary>Lines of an earlier filling that come late are not wanted any more.</summary>
    int filling;

    protected override void OnEnable()
    {
        SpawnUpdateList();
        KVR_UpdatePopupChecker.OnCheckRewardsTaken += SpawnUpdateList;
    }

    protected override void OnDisable()
    {
        KVR_UpdatePopupChecker.OnCheckRewardsTaken -= SpawnUpdateList;
        filling++;
    }

    public void SpawnUpdateList()
    {
        if (!this.Alive() || !Object.Active)
            return;
        UpdatePopupManager ??= KVR_UpdatePopupManager.Load();
        filling++;
        foreach (var line in UpdateListCache)
            if (line.Alive())
                World.Destroy(line);
        UpdateListCache.Clear();
        if (UpdatePopupManager?.UpdateContent is not { Values: { Count: > 0 } updates } content)
            return;
        for (int i = 0; i < updates.Count; i++)
            SpawnLine(i, content, isLast: false);
        var mails = UpdatePopupManager.NewMails;
        for (int i = 0; i < (mails?.Values?.Count ?? 0); i++)
            SpawnLine(i, mails!, isLast: i == mails!.Values!.Count - 1);
    }

    void SpawnLine(int index, KVR_UpdatePopup content, bool isLast)
    {
        int now = filling;
        Assets.InstantiateAsync(AR_UpdateList, UpdateListSpawnPoint).Completed += request =>
        {
            if (request.Result.OrNull() is not { } line)
                return;
            if (now != filling || !UpdateListSpawnPoint.Alive())
            {
                World.Destroy(line);
                return;
            }
            UpdateListCache.Add(line);
            if (line.Get<KVR_UpdateRewardSpawner>() is { } row)
            {
                row.ListIndex = index;
                row.UpdatePopupManager = UpdatePopupManager;
                row.UpdateSpawner = this;
                row.SpawnRewards(content);
            }
            if (isLast)
                SortByDate();
        };
    }

    /// <summary>The earliest first; what has no date comes after them.</summary>
    void SortByDate()
    {
        var dated = new List<(SceneObject Line, DateTime Date)>();
        var undated = new List<SceneObject>();
        foreach (var line in UpdateListCache)
        {
            var text = line.Get<KVR_UpdateRewardSpawner>()?.DateText ?? "";
            if (DateOf(text) is { } date)
                dated.Add((line, date));
            else
            {
                DebugKVR.LogWarning($"Invalid date format: {text}", "Support");
                undated.Add(line);
            }
        }
        // Lines of one day keep the order in which they were written.
        UpdateListCache = [.. dated.OrderBy(line => line.Date).Select(line => line.Line)];
        for (int i = 0; i < UpdateListCache.Count; i++)
            UpdateListCache[i].SiblingIndex = i;
        UpdateListCache.AddRange(undated);
    }

    /// <summary>Null if it isn't written as 05/03/2025.</summary>
    internal static DateTime? DateOf(string? text) =>
        DateTime.TryParseExact(
            text,
            DateFormat,
            CultureInfo.InvariantCulture,
            DateTimeStyles.None,
            out var date
        )
            ? date
            : null;
}
