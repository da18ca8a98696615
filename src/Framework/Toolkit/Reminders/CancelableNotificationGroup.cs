namespace Duskline.Framework;

/// <summary>Reminders that are taken back together, as when a clock is stopped that they tell of.</summary>
public struct CancelableNotificationGroup
{
    public string GroupName;
    public List<int>? IDs;

    /// <summary>A number that is free in this group: 1, 2, 3 ...</summary>
    public int AssignID()
    {
        IDs ??= [];
        IDs.Add(IDs.Count + 1);
        return IDs.Count;
    }
}
