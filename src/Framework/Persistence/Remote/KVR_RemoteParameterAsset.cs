namespace Duskline.Framework;

/// <summary>An asset whose marked fields take remote values by themselves.</summary>
public abstract class KVR_RemoteParameterAsset : Asset
{
    public void ApplyRemoteParameters(IReadOnlyDictionary<string, object?> values)
    {
        KVR_RemoteParameterHelper.ApplyRemoteParameters(this, values);
        OnRemoteParametersReady(values);
    }

    public virtual void OnRemoteParametersReady(IReadOnlyDictionary<string, object?> values) { }
}
