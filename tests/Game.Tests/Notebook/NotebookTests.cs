namespace Duskline.Game.Tests.Notebook;

public class NotebookTests
{
    const string Sheet =
        "Our story,,,\r\n"
        + "Title,\uFEFF id ,Order,NOTE\r\n"
        + "string,string,int,string\r\n"
        + "Late,c,10,\"He said \"\"no\"\",\nand went.\"\r\n"
        + ",,7,\r\n"
        + "Early,a,2,First words\r\n"
        + "Loose,d,soon,Last words\r\n"
        + "Second,b, 3 ,More words\r\n";

    [Fact]
    public void Writers_sheet_becomes_the_story_page_by_page()
    {
        using var game = new TestHost();
        var notes = NotebookSheetReader.ParseNotes(Sheet);
        Assert.Equal(["c", "a", "d", "b"], notes.Select(note => note.ID));
        Assert.Equal("He said \"no\",\nand went.", notes[0].Note);

        var book = World.New("Book").Add<NoteBookManager>();
        book.Notes = notes;
        book.UnlockNewText("b"); // found out of turn
        for (int found = 2; found <= 4; found++)
        {
            Assert.True(book.HasAnyNoteToUnlock());
            book.UnlockNewTextFromOrder();
            Assert.Equal(found, book.GetUnlockedNotes().Count);
        }
        Assert.False(book.HasAnyNoteToUnlock());
        Assert.Equal(["a", "b", "c", "d"], book.GetUnlockedNotes().Select(note => note.ID));
    }

    [Fact]
    public void Sheet_without_its_columns_keeps_the_old_story()
    {
        using var game = new TestHost();
        Assert.Empty(NotebookSheetReader.ParseNotes("Order,Title\n1,Alone"));
        game.Log.Expect(
            "[NotebookSheetReader] Header row not found. Expected columns: Order, ID, Title, Note."
        );
        var book = World.New("Book").Add<NoteBookManager>();
        book.Notes = [new() { ID = "kept" }];
        book.GetSync(); // nobody has said where the sheet is
        game.Log.Expect("[NotebookSheetReader] sheetId/gridId is empty.");
        Assert.Equal("kept", Assert.Single(book.Notes).ID);
    }
}
