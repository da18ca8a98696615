namespace Duskline.Game;

/// <summary>The story, note by note. The player finds the next one at some of the chests.</summary>
public sealed class NoteBookManager : Component
{
    const string UnlockedKey = "Notebook_Unlocked_";

    public static NoteBookManager? Instance { get; private set; }

    // Where the notes are written.

    public string sheetId = "";
    public string gridId = "";

    /// <summary>Letters a second.</summary>
    public float typewriterSpeed = 30;
    public List<NotesData> Notes = [];

    [OnReset]
    static void Forget() => Instance = null;

    [LoadHook(When.CodeLoaded)]
    static void GoAlong() => PlayerPrefsKVR.LetTravel(UnlockedKey);

    protected override void Awake()
    {
        if (!this.IsSpare(Instance))
            Instance = this;
    }

    IEnumerable<NotesData> InOrder => Notes.OrderBy(note => note.Place);

    public bool IsUnlocked(string noteID) => PlayerPrefsKVR.GetTravelling(UnlockedKey + noteID) == 1;

    public void UnlockNewText(string noteID)
    {
        PlayerPrefsKVR.SetTravelling(UnlockedKey + noteID, 1);
        Prefs.Save();
    }

    /// <summary>The next note of the story is his.</summary>
    public void UnlockNewTextFromOrder()
    {
        if (InOrder.FirstOrDefault(note => !IsUnlocked(note.ID)) is { } next)
            UnlockNewText(next.ID);
    }

    public bool HasAnyNoteToUnlock() => Notes.Exists(note => !IsUnlocked(note.ID));

    public List<NotesData> GetUnlockedNotes() => [.. InOrder.Where(note => IsUnlocked(note.ID))];

    // For authors.

    public void OpenSheet() => ReadSheets.OpenUrl(sheetId, gridId);

    /// <summary>Takes the notes from the sheet. If it gives none, the old ones stay.</summary>
    public void GetSync() =>
        NotebookSheetReader.FillNotes(
            sheetId,
            gridId,
            notes =>
            {
                if (notes.Count > 0)
                    Notes = notes;
            }
        );

    public void TestUnlockNext()
    {
        Log.Info($"[NoteBookManager] Total notes: {Notes.Count}, Unlocked: {GetUnlockedNotes().Count}", this);
        foreach (var note in Notes)
            Log.Info(
                $"  Note ID={note.ID}, Order={note.Order}, Title={note.Title}, Unlocked={IsUnlocked(note.ID)}",
                this
            );
        UnlockNewTextFromOrder();
        Log.Info($"[NoteBookManager] After unlock → Unlocked: {GetUnlockedNotes().Count}", this);
    }

    public void TestResetAllUnlocks()
    {
        foreach (var note in Notes)
            Prefs.Delete(UnlockedKey + note.ID);
        Prefs.Save();
        Log.Info("[NoteBookManager] All note unlocks reset.", this);
    }
}
