namespace Duskline.Framework;

/// <summary>Several scene objects of one step class, started one after another as one step.</summary>
public sealed class KVR_CompositeInitializable(string? id, IEnumerable<KVR_IInitializable>? items)
    : KVR_IInitializable
{
    readonly string _id = string.IsNullOrEmpty(id) ? nameof(KVR_CompositeInitializable) : id;
    readonly List<KVR_IInitializable> _items = [.. items ?? []];

    public string Id => _id;
    public IReadOnlyList<string> DependsOn => [];
    public bool IsCritical => false;

    /// <summary>Fails only when every one of them failed.</summary>
    public async Task InitializeAsync(CancellationToken token)
    {
        var errors = new List<Exception>();
        int succeeded = 0;
        foreach (var item in _items)
        {
            token.ThrowIfCancellationRequested();
            (item as KVR_MonoInitializableBase).OrNull()?.PrepareForInitializationRun();
            try
            {
                await item.InitializeAsync(token);
                succeeded++;
            }
            catch (Exception e) when (e is not OperationCanceledException)
            {
                errors.Add(e);
                Log.Warning(
                    $"[KVR_Initialization] Sub-initializer failed inside composite '{_id}': {e.Message}",
                    (item as Component).OrNull()?.Object
                );
            }
        }
        if (succeeded == 0 && errors.Count > 0)
            throw new AggregateException($"All sub-initializers failed for '{_id}'", errors);
    }
}
