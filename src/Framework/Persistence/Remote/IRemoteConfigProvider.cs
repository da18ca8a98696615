namespace Duskline.Framework;

/// <summary>The way to one service that holds remote values.</summary>
public interface IRemoteConfigProvider
{
    /// <summary>
    /// The name of its member in <see cref="KVR_MyValues.MYProvider"/>, through which lists find it.
    /// </summary>
    string ProviderName { get; }

    Task Initialize();

    Task<List<KVR_MyValues>> FetchRemoteConfigs(List<KVR_MyValues> keys);
}

/// <summary>Answers with no values: its lists keep their local ones.</summary>
public sealed class CloudRemoteConfigProvider : IRemoteConfigProvider
{
    public string ProviderName => nameof(KVR_MyValues.MYProvider.Cloud);

    public Task Initialize() => Task.CompletedTask;

    public Task<List<KVR_MyValues>> FetchRemoteConfigs(List<KVR_MyValues> keys) =>
        Task.FromResult<List<KVR_MyValues>>([]);
}

/// <summary>Answers with no values: its lists keep their local ones.</summary>
public sealed class EngineServicesRemoteConfigProvider : IRemoteConfigProvider
{
    public string ProviderName => nameof(KVR_MyValues.MYProvider.EngineServices);

    public Task Initialize() => Task.CompletedTask;

    public Task<List<KVR_MyValues>> FetchRemoteConfigs(List<KVR_MyValues> keys) =>
        Task.FromResult<List<KVR_MyValues>>([]);
}
