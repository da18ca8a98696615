namespace Duskline.Game;

/// <summary>The page with the notes he has found. A new one types itself out.</summary>
public sealed class NotebookList : Component
{
    const string ReadKey = "Notebook_Read_";
    const float UsualSpeed = 30;
    const int LettersOnCard = 100;

    public SceneObject? listParent;
    public AssetRef<Template> NoteTitle;
    public AssetRef<Template> ShowNote;
    public Color ReadColor = new(0.5f, 0.5f, 0.5f);
    public Color NormalColor = new(1, 1, 1);

    /// <summary>Shown while there is no note yet.</summary>
    public SceneObject? nothingYet;
    [State] public List<SceneObject> spawnedItems = [];

    /// <summary>Titles that arrive for an older list go at once.</summary>
    [State] public int currentRefreshId;
    KVR_UIElement? page;

    [LoadHook(When.CodeLoaded)]
    static void GoAlong() => PlayerPrefsKVR.LetTravel(ReadKey);

    protected override void OnEnable() =>
        Here.When(this, () => KVR_UIManager.Instance.Alive() ? NoteBookManager.Instance : null, _ => RefreshList());

    protected override void OnDisable() => StopRoutines();

    public bool IsRead(string noteId) => PlayerPrefsKVR.GetTravelling(ReadKey + noteId) == 1;

    public void MarkAsRead(string noteId)
    {
        PlayerPrefsKVR.SetTravelling(ReadKey + noteId, 1);
        Prefs.Save();
        KVR_UIManager.NoteUnlockSeen("M_Notes");
    }

    public void RefreshList()
    {
        int refresh = ++currentRefreshId;
        foreach (var row in spawnedItems)
            World.Destroy(row);
        spawnedItems.Clear();
        if (NoteBookManager.Instance.OrNull() is not { } book)
        {
            Log.Error(
                "[NotebookList] NoteBookManager.Instance is null. The scene needs the notebook's data.",
                this
            );
            return;
        }
        var notes = book.GetUnlockedNotes();
        nothingYet.OrNull()?.SetActive(notes.Count == 0);
        foreach (var note in notes)
            Here.Screens?.SpawnPopupWithAssetReference(
                NoteTitle,
                listParent,
                row => SetUpTitle(row, note),
                isWanted: () => this.Alive() && refresh == currentRefreshId
            );
    }

    void SetUpTitle(KVR_UIElement row, NotesData note)
    {
        spawnedItems.Add(row.Object);
        if (row.TextAt(NoteTitleParts.Texts.Title) is { } title)
        {
            title.Text = InWords(note.Title);
            title.Color = IsRead(note.ID) ? ReadColor : NormalColor;
        }
        row.SetText(NoteTitleParts.Texts.Words, BeginningOf(InWords(note.Note)));
        row.Show(NoteTitleParts.Objects.New, !IsRead(note.ID));
        row.ButtonAt(NoteTitleParts.Buttons.Whole)?.OnClick.Add(() => ShowNotePopup(note));
    }

    /// <summary>Notes are written as terms, or in plain text by an import.</summary>
    static string InWords(string text) => Words.Find(text) ?? text;

    static string BeginningOf(string text)
    {
        int end = text.IndexOf('\n') is > 0 and var line ? line : text.Length;
        if (end <= LettersOnCard)
            return text[..end];
        int word = text.LastIndexOf(' ', LettersOnCard);
        return text[..(word > 0 ? word : LettersOnCard)].TrimEnd('.', ',') + " …";
    }

    /// <summary>What he has just found.</summary>
    /// <param name="onRead">Comes when he has put it away.</param>
    public void OpenLatestNote(Action? onRead = null)
    {
        if (NoteBookManager.Instance.OrNull() is not { } book)
            Log.Error(
                "[NotebookList] Cannot open latest note because NoteBookManager.Instance is null.",
                this
            );
        else if (book.GetUnlockedNotes() is [.., var latest])
            ShowNotePopup(latest, onRead);
        else
            Log.Info("[NotebookList] No unlocked notes to open.", this);
    }

    public void ShowNotePopup(NotesData note, Action? onRead = null)
    {
        MarkAsRead(note.ID);
        Here.Screens?.SpawnPopupWithAssetReference(
            ShowNote,
            null,
            popup => Type(page = popup, note),
            onRead,
            asker: Object
        );
        RefreshList();
    }

    /// <summary>The window behind the page goes: alone it would lie over whatever comes.</summary>
    internal void PutPageAway() => page.OrNull()?.ForceClose();

    void Type(KVR_UIElement popup, NotesData note)
    {
        var text = InWords(note.Note);
        popup.SetText(NoteParts.Texts.Title, InWords(note.Title));
        if (popup.TextAt(NoteParts.Texts.Words) is not { } words)
        {
            ShowWayOn(true);
            return;
        }
        ShowWayOn(false);
        // The popup's own routine: it types on if the page behind it goes.
        var typing = popup.Run(TypewriterEffect(words, text, () => ShowWayOn(true)));
        popup.OnlyClick(NoteParts.Buttons.Skip,
            () =>
            {
                if (typing.Done)
                    return;
                typing.Stop();
                words.Text = text;
                ShowWayOn(true);
            }
        );

        void ShowWayOn(bool isRead)
        {
            popup.ButtonAt(NoteParts.Buttons.Skip)?.Object.SetActive(!isRead);
            popup.ButtonAt(NoteParts.Buttons.GoOn)?.Object.SetActive(isRead);
        }
    }

    public static IEnumerator<Wait> TypewriterEffect(Text textComponent, string fullText, Action? onCompleted)
    {
        float speed = NoteBookManager.Instance.OrNull()?.typewriterSpeed ?? UsualSpeed;
        if (speed <= 0)
            speed = UsualSpeed;
        textComponent.Text = "";
        // Counted from the clock: at 30 letters a second and 30 frames, waits one by one would take twice as
        // long.
        double start = textComponent.Clock.UnscaledNow;
        for (int shown = 0; shown < fullText.Length; )
        {
            shown = Math.Clamp(
                (int)((textComponent.Clock.UnscaledNow - start) * speed) + 1,
                1,
                fullText.Length
            );
            textComponent.Text = fullText[..shown];
            yield return shown < fullText.Length ? Wait.Frame : Wait.RealSeconds(1 / speed);
        }
        onCompleted.Raise();
    }
}
