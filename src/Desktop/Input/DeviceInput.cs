using Raylib_cs;

namespace Duskline.Desktop;

/// <summary>Tells the game what mouse, touches and keys did since the last frame.</summary>
public sealed class DeviceInput : IDisposable
{
    static readonly Key[] keys = Enum.GetValues<Key>();
    readonly HashSet<int> touches = [];
    readonly QuickClicks quickClicks = new();
    readonly GamepadMotors motors = new();

    /// <summary>Also those that went down and up again within one slow frame.</summary>
    readonly HashSet<Key> tapped = [];
    InputSystem input = null!;
    bool focused = true,
        captured;

    /// <summary>The first movement after focus is a jump from where the pointer was before.</summary>
    bool jumps = true;

    /// <summary>
    /// It rested in the last frame. Who clicks and moves on within one slow frame means what he clicked.
    /// </summary>
    bool rests;

    /// <summary>A click that was over before it was seen lasts until the next frame.</summary>
    bool lifts;
    Vector2 clickedAt;

    /// <summary>Where the pointer went into hiding; it comes back there.</summary>
    Vector2 hidAt;

    /// <summary>Call it once a frame, before the world moves.</summary>
    public void Read()
    {
        input = World.Current.System<InputSystem>();
        if (focused != Raylib.IsWindowFocused())
        {
            focused = !focused;
            jumps = true;
        }
        ApplyCapture();
        bool pressed = Raylib.IsMouseButtonPressed(MouseButton.Left);
        int missed = quickClicks.Missed(pressed);
        if (lifts)
            input.Lift(InputSystem.Mouse);
        lifts = false;
        motors.Shake(World.Current.System<VibrationSystem>(), focused);
        if (!focused)
            return;
        ReadTouches();
        if (touches.Count == 0)
        {
            if (missed > 0 && Raylib.IsCursorOnScreen())
                PressAgain(missed);
            ReadMouse(pressed);
        }
        ReadKeys();
    }

    /// <summary>Also while the window has no focus: the pointer must not stay hidden.</summary>
    void ApplyCapture()
    {
        bool wanted = focused && (Pointer.Locked || input.IsCaptured);
        if (wanted != captured)
        {
            captured = wanted;
            if (captured)
            {
                hidAt = Raylib.GetMousePosition();
                Raylib.DisableCursor();
            }
            else
            {
                Raylib.EnableCursor();
                Raylib.SetMousePosition((int)hidAt.X, (int)hidAt.Y);
            }
            return;
        }
        if (!captured && Pointer.Visible == Raylib.IsCursorHidden())
            if (Pointer.Visible)
                Raylib.ShowCursor();
            else
                Raylib.HideCursor();
    }

    /// <summary>In the last frame the button went down so often without being seen; it may be down still.</summary>
    void PressAgain(int times)
    {
        for (; times > 0; times--)
        {
            input.Lift(InputSystem.Mouse);
            input.Press(InputSystem.Mouse, ToCanvas(clickedAt));
        }
        lifts = !Raylib.IsMouseButtonDown(MouseButton.Left);
    }

    void ReadMouse(bool pressed)
    {
        var delta = Raylib.GetMouseDelta();
        bool lifted = Raylib.IsMouseButtonReleased(MouseButton.Left);
        if (lifted && rests)
            input.Lift(InputSystem.Mouse);
        lifted &= !rests;
        rests = delta == default;
        if (captured)
        {
            if (!jumps)
                input.Move(InputSystem.Mouse, new Vector2(delta.X, -delta.Y) * Unit);
        }
        else if (!lifts) // a click that is over stays where it was
            input.Place(InputSystem.Mouse, ToCanvas(Raylib.GetMousePosition()));
        jumps &= delta == default;
        if (pressed)
        {
            input.Lift(InputSystem.Mouse); // or a quick click before it would swallow this one
            input.Press(InputSystem.Mouse, ToCanvas(Raylib.GetMousePosition()));
        }
        if (quickClicks.Waits)
            clickedAt = Raylib.GetMousePosition();
        if (lifted)
            input.Lift(InputSystem.Mouse);
        if (Raylib.GetMouseWheelMove() is not 0 and var notches)
            input.Wheel(notches);
    }

    void ReadTouches()
    {
        int count = Raylib.GetTouchPointCount();
        if (count == 0 && touches.Count == 0)
            return;
        Span<int> seen = stackalloc int[count];
        for (int i = 0; i < count; i++)
        {
            int id = seen[i] = Raylib.GetTouchPointId(i) + 1;
            var place = ToCanvas(Raylib.GetTouchPosition(i));
            if (touches.Add(id))
                input.Press(id, place);
            else
                input.Place(id, place);
        }
        foreach (int id in touches)
            if (!seen.Contains(id))
                input.Lift(id);
        touches.Clear();
        foreach (int id in seen)
            touches.Add(id);
    }

    void ReadKeys()
    {
        tapped.Clear();
        for (int key = Raylib.GetKeyPressed(); key != 0; key = Raylib.GetKeyPressed())
            tapped.Add((Key)key);
        foreach (var key in keys)
            if (key != Key.None)
            {
                if (tapped.Contains(key))
                    input.KeyUp(key); // held until now, it went up and down again
                if (Raylib.IsKeyDown((KeyboardKey)key) || tapped.Contains(key))
                    input.KeyDown(key);
                else
                    input.KeyUp(key);
                if (Raylib.IsKeyPressedRepeat((KeyboardKey)key))
                    input.KeyRepeat(key);
            }
        for (int character = Raylib.GetCharPressed(); character != 0; character = Raylib.GetCharPressed())
            input.Type(character);
    }

    /// <summary>Window units and pixels differ on screens with a scale.</summary>
    static float Unit => (float)Screen.Width / Math.Max(1, Raylib.GetScreenWidth());

    static Vector2 ToCanvas(Vector2 place) => new(place.X * Unit, Screen.Height - place.Y * Unit);

    public void Dispose()
    {
        motors.Dispose();
        quickClicks.Dispose();
    }
}
