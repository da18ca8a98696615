namespace Duskline.Engine;

/// <summary>
/// A touch, or the mouse while its left button is down. It lives from "down" to "up" and always gets both.
/// </summary>
public sealed class Finger
{
    public int Id { get; internal init; }

    /// <summary>In canvas units from the bottom left of the screen.</summary>
    public Vector2 Position { get; internal set; }

    /// <summary>
    /// Moved in this frame, as a fraction of the screen's width: one sensitivity fits all windows.
    /// </summary>
    public Vector2 Delta { get; internal set; }
    public bool IsDown { get; internal set; }

    internal PointerState pointer = new();
}

/// <summary>All fingers, also those over the canvas.</summary>
public static class Fingers
{
    static InputSystem Input => World.Current.System<InputSystem>();

    public static event Action<Finger> Down
    {
        add => Input.Down += value;
        remove => Input.Down -= value;
    }

    /// <summary>Always follows <see cref="Down"/>, also when the window loses focus.</summary>
    public static event Action<Finger> Up
    {
        add => Input.Up += value;
        remove => Input.Up -= value;
    }

    /// <summary>Those that are down, oldest first.</summary>
    public static IReadOnlyList<Finger> All => Input.fingers;
}
