namespace Duskline.Engine.Tests;

public sealed class TestHostTests : IDisposable
{
    readonly TestHost game = new();

    public void Dispose() => game.Dispose();

    static SceneObject Panel(string name, SceneObject? parent, Vector2 size)
    {
        var panel = World.New(name, parent);
        panel.Add<Rect>().Size = size;
        return panel;
    }

    [Fact]
    public void Taps_reach_what_is_on_top_and_say_what_is_in_the_way()
    {
        var screen = World.New("Screen");
        screen.Add<Rect>().Fill();
        screen.Add<Canvas>();
        var play = Panel("Play", screen, new Vector2(200, 80));
        play.Add<Image>().Catches = true;
        play.Add<Button>().OnClick.Add(() => Diary.Write("played"));
        game.Frames(1);
        game.Tap("Play");
        Assert.Equal("played", Diary.Read());

        var popup = Panel("Popup", screen, new Vector2(500, 500)).Add<Image>();
        Assert.Equal([play.Get<Image>()!, popup], game.Seen);
        popup.Catches = true;
        var blocked = Assert.Throws<InvalidOperationException>(() => game.Tap("Play"));
        Assert.Contains("Popup", blocked.Message);
        Assert.Contains("Popup", Assert.Throws<InvalidOperationException>(() => game.Tap("Paly")).Message);
    }

    [Fact]
    public void Fingers_drag_by_shares_of_the_screen()
    {
        var moved = Vector2.Zero;
        Fingers.Down += finger => Diary.Write("down");
        Fingers.Up += finger => Diary.Write("up");
        World.Current.On(Phase.Tweens, () => moved += Fingers.All.Count > 0 ? Fingers.All[0].Delta : default);
        game.Press(960, 540).Drag(0.1f, 0).Drag(0, -0.05f).Lift();
        Assert.Equal("down up", Diary.Read());
        Assert.Equal(0, Vector2.Distance(new Vector2(0.1f, -0.05f), moved), 4);
    }

    [Fact]
    public async Task Servers_answer_as_the_test_says()
    {
        game.Web.Answer("/region", "{}");
        var known = Web.Send(new WebRequest("https://example.test/region?x=1"));
        var unknown = Web.Send(new WebRequest("https://example.test/other"));
        Assert.False(known.IsDone);
        game.Frames(1);
        Assert.Equal("{}", (await known).Text);
        Assert.Equal(WebResult.NoConnection, unknown.Result);
        Assert.Equal(2, game.Web.Asked.Count);
    }

    [Fact]
    public void Two_games_with_one_seed_are_equal()
    {
        float[] Play(int seed)
        {
            using var other = new TestHost(seed);
            var box = World.New("Box");
            Tween.ShakePlace(box, Vector3.One, 1);
            other.Run(0.3f);
            return [box.Position.X, World.Random.Value, (float)World.Clock.Now];
        }
        Assert.Equal(Play(5), Play(5));
        Assert.NotEqual(Play(5), Play(6));
    }
}
