using System.Globalization;

namespace Duskline.Game;

/// <summary>One page of the soldier's notebook.</summary>
public sealed class NotesData
{
    /// <summary>A number; what is none comes last.</summary>
    public string Order = "";
    public string ID = "";
    public string Title = "";
    public string Note = "";

    internal int Place =>
        int.TryParse(Order, NumberStyles.Integer, CultureInfo.InvariantCulture, out int place)
            ? place
            : int.MaxValue;
}
