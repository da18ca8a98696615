using Duskline.Framework;

namespace Duskline.Tests.Toolkit;

public class AnimationTests
{
    static (Rect Rect, CanvasGroup Group) Panel()
    {
        var canvas = World.New("Screen");
        canvas.Add<Rect>();
        canvas.Add<Canvas>();
        var panel = World.New("Panel", canvas);
        return (panel.Add<Rect>(), panel.Add<CanvasGroup>());
    }

    [Fact]
    public void A_panel_slides_grows_and_fades_in_even_while_the_game_is_held()
    {
        using var game = new TestHost();
        var (rect, group) = Panel();
        using var pause = World.Clock.Hold("menu");
        var options = new AnimationOptions
        {
            slide = true,
            zoom = true,
            fade = true,
            direction = Direction.RIGHT,
        };
        var ends = 0;
        KVR_UIAnimationHelper.EasyAnimateIn(rect, options, () => ends++, new(30, 40), group);
        Assert.Equal(
            (new Vector2(-Screen.Width, 0), Vector3.Zero, 0),
            (rect.At, rect.Object.LocalScale, group.Alpha)
        );
        game.Run(0.2f);
        Assert.False(group.Interactable);

        game.Run(0.2f);
        Assert.Equal(3, ends);
        Assert.Equal((new Vector2(30, 40), Vector3.One, 1), (rect.At, rect.Object.LocalScale, group.Alpha));
        Assert.True(group.Interactable);
    }

    [Fact]
    public void What_slid_out_rests_at_its_place_again()
    {
        using var game = new TestHost();
        var (rect, group) = Panel();
        Vector2? last = null;
        KVR_UIAnimationHelper.SlideOutTween(rect, new(5, 5), new(), () => last = rect.At);
        game.Run(0.4f);
        Assert.Equal((new Vector2(0, Screen.Height), new Vector2(5, 5)), (last, rect.At));

        var never = false;
        KVR_UIAnimationHelper.FadeInTween(group, new(), () => never = true)!.Kill();
        game.Run(0.4f);
        Assert.False(never || group.Interactable);
    }

    [Fact]
    public void A_routine_moves_a_panel_at_its_own_speed()
    {
        using var game = new TestHost();
        var (rect, group) = Panel();
        var host = rect.Object.Add<KVR_Transform>();
        var ends = 0;
        host.Run(KVR_UIAnimationHelper.SlideOut(rect, Direction.LEFT, 2, () => ends++));
        host.Run(KVR_UIAnimationHelper.FadeOut(group, 1, () => ends++));
        game.Run(0.25f);
        Assert.Equal(-Screen.Width / 2, rect.At.X, Screen.Width * 0.05f);
        game.Run(0.3f);
        Assert.Equal((1, new Vector2(-Screen.Width, 0), false), (ends, rect.At, group.Interactable));
        game.Run(0.5f);
        Assert.Equal((2, 0), (ends, group.Alpha));
    }

    [Fact]
    public void A_tile_shrinks_back_from_twice_its_size()
    {
        using var game = new TestHost();
        var (rect, _) = Panel();
        rect.Object.LocalScale = new(0.8f);
        var options = new ScaleShakePunchAnimationOptions
        {
            scaleType = ScaleType.DEFAULT,
            animType = AnimType.In,
            scale = new(0.8f),
        };
        KVR_UIAnimationHelper.ScaleShakePunchAnimation(rect, options);
        Assert.Equal(1.6f, rect.Object.LocalScale.X);
        game.Run(0.2f);
        Assert.Equal(0.8f, rect.Object.LocalScale.X, 0.0001f);
    }
}
