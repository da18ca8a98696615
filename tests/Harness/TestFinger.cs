namespace Duskline.Engine;

/// <summary>A finger of a test. Each of its moves takes one frame.</summary>
public sealed class TestFinger
{
    static int lastId;

    readonly TestHost game;
    readonly int id = Interlocked.Increment(ref lastId);
    Vector2 position;

    internal TestFinger(TestHost game, Vector2 position)
    {
        this.game = game;
        this.position = position;
        Input.Press(id, position);
        game.Frames(1);
    }

    static InputSystem Input => World.Current.System<InputSystem>();

    /// <summary>Moves by fractions of the screen's width.</summary>
    public TestFinger Drag(float x, float y)
    {
        position += new Vector2(x, y) * Screen.Width;
        Input.Place(id, position);
        game.Frames(1);
        return this;
    }

    public void Lift()
    {
        Input.Lift(id);
        game.Frames(1);
    }
}
