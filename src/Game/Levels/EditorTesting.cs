namespace Duskline.Game;

/// <summary>Marks an object that only makers need.</summary>
public sealed class EditorTesting : Component;
