using System.Globalization;

namespace Duskline.Engine;

/// <summary>The machine speaks another language until this is disposed.</summary>
/// <param name="name">As "de-DE"; "" writes numbers as code does.</param>
public sealed class InCulture : IDisposable
{
    readonly CultureInfo before = CultureInfo.CurrentCulture;

    public InCulture(string name) => CultureInfo.CurrentCulture = new(name);

    public void Dispose() => CultureInfo.CurrentCulture = before;
}
