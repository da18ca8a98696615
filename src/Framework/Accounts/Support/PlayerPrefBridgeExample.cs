namespace quillmoor.support.runtime;

/// <summary>Stands between events that name a player only and the object store, which also takes a list.</summary>
public sealed class PlayerPrefBridgeExample : Component
{
    public SceneEvent<(string UserId, List<string> Data)> OnSaveEvent = new();
    public SceneEvent<string> OnLoadEvent = new();

    public void Save(string UserId) => OnSaveEvent.Raise((UserId, []));

    public void Load(string UserId) => OnLoadEvent.Raise(UserId);
}
