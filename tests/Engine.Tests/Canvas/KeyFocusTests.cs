/*
 * Drives the keyboard focus with real key events over three buttons in a row and a slider below
 * them, and reads from the list of pressed buttons where the focus went.
 */
namespace Duskline.Engine.Tests;

public class KeyFocusTests
{
    [Fact]
    public void Arrow_keys_lead_from_button_to_button_and_space_presses()
    {
        using var page = new Page();
        var told = new List<string>();
        foreach (var (name, x) in new[] { ("Left", 600f), ("Middle", 900), ("Right", 1200) })
            page.Button(name, told, x: x, y: 500);
        var slider = page.Add("Slider", x: 900, y: 200);
        slider.Object.Add<Slider>().Interactable = true;
        var holder = World.New("Focus");
        // Switched off while it is put together, so that KeyFocus has its Frame before it starts
        // to work.
        holder.SetActive(false);
        holder.Add<KeyFocus>().Frame = World.New("Frame", holder).Add<Rect>();
        holder.SetActive(true);

        foreach (
            var key in (Key[])
                [Key.Space, Key.Up, Key.Space, Key.Right, Key.Space, Key.Right, Key.Left, Key.Left, Key.Space]
        )
            Press(key);
        // The first Space finds no focus and presses nothing; Up then chooses Middle. The second
        // Right has nowhere to go from the last button.
        Assert.Equal(["Middle", "Right", "Left"], told);
        foreach (var key in (Key[])[Key.Right, Key.Down, Key.Right, Key.Right, Key.Left])
            Press(key);
        // Down reaches the slider, where right and left change the value: two steps up and one
        // down leave 0.05.
        Assert.Equal(0.05f, slider.Get<Slider>()!.Value, 0.001f);

        page.Game.World.System<InputSystem>().Place(InputSystem.Mouse, new(5, 5));
        page.Game.Frames(2);
        Press(Key.Space);
        // Moving the mouse away took the focus, so Space presses nothing more.
        Assert.Equal(3, told.Count);

        void Press(Key key)
        {
            var input = page.Game.World.System<InputSystem>();
            input.KeyDown(key);
            page.Game.Frames(1);
            input.KeyUp(key);
            page.Game.Frames(1);
        }
    }
}
