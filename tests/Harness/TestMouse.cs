namespace Duskline.Engine;

/// <summary>The mouse of a test. Each of its moves takes one frame.</summary>
public sealed class TestMouse(TestHost game)
{
    static InputSystem Input => World.Current.System<InputSystem>();

    /// <summary>Brings the free pointer to a place, in canvas units.</summary>
    public void Point(float x, float y)
    {
        Input.Place(InputSystem.Mouse, new(x, y));
        game.Frames(1);
    }

    /// <summary>Pushes the captured one, in canvas units.</summary>
    public void Push(float x, float y)
    {
        Input.Move(InputSystem.Mouse, new(x, y));
        game.Frames(1);
    }

    public void Press()
    {
        Input.Press(InputSystem.Mouse, Pointer.Position);
        game.Frames(1);
    }

    public void Lift()
    {
        Input.Lift(InputSystem.Mouse);
        game.Frames(1);
    }
}
