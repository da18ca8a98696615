namespace Duskline.Engine;

/// <summary>The keys that the game knows, by the number that the window gives them.</summary>
public enum Key
{
    None = 0,
    Space = 32,
    Digit0 = 48,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9,
    A = 65,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Escape = 256,
    Enter,
    Tab,
    Backspace,
    Insert,
    Delete,
    Right,
    Left,
    Down,
    Up,
    PageUp,
    PageDown,
    Home,
    End,
    F1 = 290,
    F2,
    F3,
    F4,
    F5,
    F6,
    F11 = 300,
    F12,
    LeftShift = 340,
    LeftControl,
    LeftAlt,
    RightShift = 344,
    RightControl,
    RightAlt,
}

/// <summary>The keyboard.</summary>
public static class Keys
{
    static InputSystem Input => World.Current.System<InputSystem>();

    /// <summary>Went down in this frame.</summary>
    public static bool Pressed(Key key) => Input.pressed.Contains(key);

    /// <summary>Is down.</summary>
    public static bool Held(Key key) => Input.held.Contains(key);
}

/// <summary>The mouse pointer.</summary>
public static class Pointer
{
    static InputSystem Input => World.Current.System<InputSystem>();

    /// <summary>Where it is, or where the newest finger was last, in canvas units.</summary>
    public static Vector2 Position => Input.hover;

    /// <summary>
    /// The mouse steers whatever surface has captured it; false as soon as somebody touches the screen.
    /// </summary>
    public static bool Steers => Input.IsCaptured && Input.IsMouseLast;

    public static bool Visible
    {
        get => Input.visible;
        set => Input.visible = value;
    }

    /// <summary>Stays in the window and reports only how far it is moved.</summary>
    public static bool Locked
    {
        get => Input.locked;
        set => Input.locked = value;
    }
}
