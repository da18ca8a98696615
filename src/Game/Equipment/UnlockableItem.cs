namespace Duskline.Game;

/// <summary>An item that is owned from the start, bought, or won by watching a video.</summary>
public class UnlockableItem : SpawnableItem
{
    /// <summary>For a gun it also means that it is never lost.</summary>
    public bool unlockedByDefault;
    public bool unlockable;
    public bool unlockableByCurrency;
    public List<CurrencyData> CurrencyDatas = [];
    public bool unlockableByRv;
}
