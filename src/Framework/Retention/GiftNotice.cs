namespace Duskline.Framework;

/// <summary>Tells the player in a line what he got where he can't see it: money flies to its counter.</summary>
static class GiftNotice
{
    const float Seconds = 2.5f;
    static readonly Vector3 overTheLists = new(0, 90, 0);

    public static void Show(KVR_Inventory owned, IEnumerable<(string Item, int Amount)> gifts)
    {
        if (owned.spawnRewardsScreenOnAdd)
            return;
        var unseen = gifts
            .Where(gift => owned.Config.GetItemCategory(gift.Item) != ItemCategory.Currency)
            .GroupBy(gift => gift.Item)
            .Select(same => $"+{same.Sum(gift => gift.Amount)} {Words.Find("ID_" + same.Key) ?? same.Key}");
        var text = string.Join("   ", unseen);
        if (text != "")
            Here.Screens?.SpawnTextboxWithName(new("FoundTextBox", null, overTheLists), new([text]), Seconds);
    }
}
