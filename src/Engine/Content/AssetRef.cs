namespace Duskline.Engine;

/// <summary>
/// Names an asset that is loaded later. Content checks that it exists. Equal if it names the same.
/// </summary>
public readonly record struct AssetRef<T>
    where T : Asset
{
    readonly string? key;

    public AssetRef(string? key) => this.key = key is "" ? null : key;

    public string Key => key ?? "";

    /// <summary>Says only that a name was given.</summary>
    public bool IsSet => key is not null;
}
