namespace Duskline.Framework;

/// <summary>One step of the start-up: something that must be ready before play begins.</summary>
public interface KVR_IInitializable
{
    string Id { get; }
    IReadOnlyList<string> DependsOn { get; }
    bool IsCritical { get; }
    Task InitializeAsync(CancellationToken token);
}
