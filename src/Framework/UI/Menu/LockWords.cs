namespace Duskline.Framework;

/// <summary>Every lock of a menu says the same: the level, and what it opens.</summary>
static class LockWords
{
    public static Dictionary<string, string> Of(string button, int level, int levelsLeft) =>
        new()
        {
            ["Level"] = NumberText.Of(level),
            ["Name"] = Words.Find(button) ?? button,
            ["Value"] = NumberText.Of(levelsLeft),
        };
}
