namespace quillmoor.offlinerewards.runtime;

/// <summary>Opens the field post and is marked while something waits there.</summary>
public sealed class KVR_OfflineRewardButton : Component
{
    public Button? button;
    public SceneObject? notificationDot;
    public SceneObject? popupParent;

    protected override void OnEnable()
    {
        button.OrNull()?.OnClick.Add(OpenPopup);
        KVR_OfflineRewardManager.OnRewardsCalculated += Calculated;
        KVR_OfflineRewardManager.OnRewardsClaimed += Claimed;
        RefreshIndicator(KVR_OfflineRewardManager.Instance.OrNull()?.HasPendingRewards() ?? false);
    }

    protected override void OnDisable()
    {
        button.OrNull()?.OnClick.Remove(OpenPopup);
        KVR_OfflineRewardManager.OnRewardsCalculated -= Calculated;
        KVR_OfflineRewardManager.OnRewardsClaimed -= Claimed;
    }

    void Calculated(List<OfflineRewardResult> rewards) =>
        RefreshIndicator(rewards.Exists(static reward => reward.amount > 0));

    void Claimed(List<OfflineRewardResult> rewards) => RefreshIndicator(false);

    public void RefreshIndicator(bool hasRewards) => notificationDot.OrNull()?.SetActive(hasRewards);

    public void OpenPopup()
    {
        if (KVR_OfflineRewardManager.Instance.OrNull() is { } manager)
            manager.OpenPopup(popupParent);
        else
            DebugKVR.LogWarning("OfflineRewardButton: Manager not found", "OfflineRewards");
    }
}
