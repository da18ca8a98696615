namespace quillmoor.support.runtime;

/// <summary>Another game of ours, as it is listed and as it is served.</summary>
public sealed class RemoteGameData
{
    public string Title = "";
    public string Description = "";

    /// <summary>Its page in a store.</summary>
    public string Url = "";
    public string ImageUrl = "";

    /// <summary>Picks the platform's icon, in any case.</summary>
    public string Platform = "";

    // Of the picture; 0 leaves it as the template has it.
    public float Width;
    public float Height;
    public float X;
    public float Y;
}
