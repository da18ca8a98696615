namespace Duskline.Engine;

/// <summary>The layers' names by number.</summary>
public sealed class LayerTable : Asset
{
    public Dictionary<int, string> names = new() { [0] = "Default" };

    /// <summary>Nothing on these layers touches anything; only rays and searches find it.</summary>
    public List<string> untouchable = [];

    protected internal override void OnLoaded()
    {
        var all = new string[32];
        foreach (var (number, name) in names)
            if (number is >= 0 and < 32)
                all[number] = name;
            else
                throw new ContentException($"layers are numbered 0 to 31, not {number}");
        Layers.Names = all;
        Layers.Untouchable = Layers.Of([.. untouchable]);
    }
}
