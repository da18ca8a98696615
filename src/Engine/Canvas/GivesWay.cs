namespace Duskline.Engine;

/// <summary>
/// Makes a cover that only shows something and ends with a tap: buttons below it that have a key work through it,
/// by finger and by key. Else whoever is in a hurry would have to press twice.
/// </summary>
public sealed class GivesWay : Component
{
    /// <summary>A key that the cover has itself stays its own.</summary>
    internal static bool Lets(SceneObject cover, SceneObject? below) =>
        below.OrNull()?.Get<Hotkey>() is { } way && way.Key != cover.Get<Hotkey>()?.Key;
}
