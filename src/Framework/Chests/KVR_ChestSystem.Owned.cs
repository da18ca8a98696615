using Duskline.Framework;

namespace quillmoor.chestsytem.runtime;

/// <summary>
/// Chests that belong to the player already. He gets what is in them once, wherever the game ends: before the
/// chest has fallen, while it waits for another one, or with the last tap.
/// </summary>
public sealed partial class KVR_ChestSystem
{
    /// <summary>Numbers of his chests that have left their places and are still shut.</summary>
    readonly List<int> unopened = [];

    /// <summary>The one on the screen, until its lid opens.</summary>
    KVR_ChestData? shut;

    string UnopenedKey => SystemName + " Unopened Chests";

    /// <summary>Opens a chest that will not lie there again.</summary>
    /// <param name="chest">The chest.</param>
    /// <param name="from">Where it stands on the screen.</param>
    /// <param name="leave">Stores that it has left its place, in one write with the note that it is his.</param>
    public void OpenOwned(KVR_ChestData chest, SceneObject? from, Action? leave = null)
    {
        PlayerPrefsKVR.Together(() =>
        {
            leave?.Invoke();
            unopened.Add(chest.chestID);
            SaveUnopened();
        });
        Open(chest, from, null, null, isOwned: true);
    }

    /// <summary>Its things are noted by now, or somebody else hands them out.</summary>
    void ForgetUnopened()
    {
        if (shut is { } opened && unopened.Remove(opened.chestID))
            SaveUnopened();
        shut = null;
    }

    /// <summary>However the screen went: what lay open in the chest is his, and a chest of his own as well.</summary>
    void TakeWhatIsLeft()
    {
        Collect();
        if (shut is { } left)
            SetAside(left);
        setAside = null;
        PayOwed();
    }

    void SaveUnopened()
    {
        if (unopened.Count == 0)
            PlayerPrefsKVR.DeleteKey(UnopenedKey);
        else
            PlayerPrefsKVR.SetString(UnopenedKey, string.Join(' ', unopened.ConvertAll(NumberText.Of)));
    }

    /// <summary>Draws from what an earlier game left shut.</summary>
    void LoadUnopened()
    {
        var left = PlayerPrefsKVR.GetString(UnopenedKey, "");
        if (left == "")
            return;
        foreach (var number in left.Split(' '))
            if (!NumberText.TryInt(number, out int id))
                Log.Error($"A chest of the player has no number: {number}", this);
            else if (FindChest(id) is { } chest)
                owed.AddRange(Sure(chest, Draw(chest)));
            else
            {
                // It may be there again at the next start: a file of content can be broken for one.
                unopened.Add(id);
                Log.Warning($"A chest of the player, number {number}, isn't known now", this);
            }
        PlayerPrefsKVR.Together(() =>
        {
            SaveOwed();
            SaveUnopened();
        });
    }

    KVR_ChestData? FindChest(int id) => allChestDatas?.ChestDatas.Find(chest => chest.chestID == id);
}
