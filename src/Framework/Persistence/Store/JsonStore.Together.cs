namespace Duskline.Framework;

/// <summary>Changes that only make sense together.</summary>
sealed partial class JsonStore
{
    // Counted under '_jsonLock', so it is above zero only for the thread that is inside.
    int together;
    bool savesAfterwards;

    /// <summary>For tests: a game that is killed now leaves the store as it is.</summary>
    internal static event Action? Settled;

    // How to take back what has changed so far, the latest change on top.
    readonly Stack<Action> undo = new();

    /// <summary>
    /// The file gets all changes of the action or none of them, whenever the game is killed. If the action
    /// throws, they are taken back. Other threads wait meanwhile.
    /// </summary>
    public void Together(Action action)
    {
        bool saves;
        lock (_jsonLock)
        {
            Load();
            int before = undo.Count;
            together++;
            try
            {
                action();
            }
            catch
            {
                while (undo.Count > before)
                    undo.Pop()();
                throw;
            }
            finally
            {
                together--;
            }
            if (together > 0)
                return;
            undo.Clear();
            saves = savesAfterwards;
            savesAfterwards = false;
        }
        if (saves)
            Save();
        Settled?.Invoke();
    }

    void PutBackIfItFails(string key, string? before) => undo.Push(() => Put(key, before));

    void ListAgainIfItFails(string name, bool isListed) => undo.Push(() => List(name, isListed));
}
