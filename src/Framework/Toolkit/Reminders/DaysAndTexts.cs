namespace Duskline.Framework;

/// <summary>A reminder for a player who stays away.</summary>
public sealed class DaysAndTexts
{
    /// <summary>So long after he has left.</summary>
    public int Day;

    /// <summary>Empty: that of all reminders.</summary>
    public string Title = "";

    /// <summary>One of them is drawn.</summary>
    [Term]
    public List<string> Texts = [];
}
