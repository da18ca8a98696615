namespace Duskline.Framework;

/// <summary>A list of remote parameters that one provider serves.</summary>
public sealed class KVR_MyParameters : Asset
{
    public KVR_MyValues.MYProvider provider = KVR_MyValues.MYProvider.Analytics;
    public List<KVR_MyValues> parameters = [];

    /// <summary>The values in force, as text, once they are in.</summary>
    [State] public List<KVR_MyValues> RemoteParameters = [];
}
