namespace Duskline.Engine.Tests;

public class TypingTests
{
    [Fact]
    public void Player_types_corrects_and_leaves_with_a_tap_elsewhere()
    {
        using var page = new Page();
        var told = new List<string>();
        var box = page.Add("Name", null, Anchor.Center, 0, 0, 400, 60);
        var field = box.Object.Add<TextField>();
        field.Label = page.Add("Label", box, Anchor.Fill, 0, 0, 0, 0).Object.Add<Text>();
        field.MaxLength = 8;
        field.OnChanged.Add(told.Add);
        field.OnDone.Add(value => told.Add($"done {value}"));

        var input = page.Game.World.System<InputSystem>();
        void Press(Key key)
        {
            input.KeyDown(key);
            page.Game.Frames(1);
            input.KeyUp(key);
        }

        page.Game.Tap("Name");
        foreach (char letter in "a<b>")
            input.Type(letter);
        page.Game.Frames(1);
        Press(Key.Left);
        Press(Key.Backspace);
        Assert.Equal("a<>", field.Value);
        Assert.Equal(2, field.Label.CharacterAt(new(760 + field.Label.PlaceOf(2).X + 200, 540), null));
        told.Clear();
        page.Game.Press(5, 5).Lift();
        input.Type('x');
        page.Game.Frames(1);
        field.Value = "far too long for it";
        Assert.Equal(["done a<>", "far too "], told);
    }

    [Fact]
    public void Flying_icons_arrive_although_their_target_vanishes()
    {
        using var page = new Page();
        var told = new List<string>();
        var target = page.Add("Counter", null, Anchor.TopRight);
        var emitter = page.Add("Coins", null, Anchor.Center).Object.Add<UiEmitter>();
        emitter.Attractor = target.Object;
        emitter.Rate = 0;
        emitter.AddBurst(0, 10);
        emitter.OnStarted.Add(() => told.Add("start"));
        emitter.OnFirstArrived.Add(() => told.Add("first"));
        emitter.OnLastArrived.Add(() => told.Add("last"));
        page.Game.Frames(10);
        World.Destroy(target.Object);
        page.Game.Run(1.9f);
        Assert.Equal(["start", "first", "last"], told);
    }
}
