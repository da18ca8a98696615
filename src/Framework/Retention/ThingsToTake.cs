using quillmoor.dailyquest.runtime;
using quillmoor.offlinerewards.runtime;

namespace Duskline.Framework;

/// <summary>Lights the dot of the page on which orders and field post stand, while something can be taken there.</summary>
public sealed class ThingsToTake : Component
{
    public string tab = "";
    public DailyQuestManager? orders;

    protected override void Awake() => MenuMarks.Ask(tab, () => this.Alive() && (HasOrder || IsPostFull));

    bool HasOrder =>
        orders.OrNull() is { IsInitialized: true } ready
        && (ready.GetClaimableQuestsCount() > 0 || ready.HasOpenPrize());

    /// <summary>Something could be claimed there every minute: only when no more fits.</summary>
    static bool IsPostFull =>
        KVR_OfflineRewardManager.Instance.OrNull() is { } post
        && post.HasPendingRewards()
        && post.GetTimeUntilCap() == TimeSpan.Zero;
}
