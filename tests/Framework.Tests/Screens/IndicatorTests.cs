using Duskline.Framework;

namespace Duskline.Tests.Screens;

public sealed class IndicatorTests : IDisposable
{
    readonly TestHost game = new();
    readonly KVR_OffScreenIndicatorManager marks;

    /// <summary>An upright window; the camera stands in the middle of the world and looks along z.</summary>
    public IndicatorTests()
    {
        Screen.SetPixels(1080, 1920);
        var eye = World.New("Eye");
        eye.Tag = "MainCamera";
        eye.Add<Camera>();
        var home = World.New("Marks");
        home.Add<Rect>().Fill();
        home.SetActive(false);
        marks = home.Add<KVR_OffScreenIndicatorManager>();
        (marks.canvas, marks.iconPrefab) = (home.Add<Canvas>(), Assets.Load<Template>("edge_mark"));
        home.SetActive(true);
    }

    public void Dispose() => game.Dispose();

    KVR_OffScreenIndicator Mark(float x, float y, float z)
    {
        var marked = World.New("Marked");
        marked.Position = new(x, y, z);
        var mark = marked.Add<KVR_OffScreenIndicator>();
        game.Frames();
        return mark;
    }

    [Fact]
    public void An_icon_lies_at_the_edge_beyond_which_its_object_is_and_only_there()
    {
        var right = Mark(30, 0.5f, 10);
        Assert.Equal(490, marks.indicators[right].Get<Rect>()!.At.X);
        float height = Camera.Main!.WorldToViewport(right.Object.Position).Y - 0.5f;
        Assert.Equal(height * 1920, marks.indicators[right].Get<Rect>()!.At.Y, 2);
        var corner = Mark(-30, 40, 10);
        corner.iconOffset = new(3, -5);
        game.Frames();
        Assert.Equal(new(-487, 905), marks.indicators[corner].Get<Rect>()!.At);
        Assert.Equal((0, 135), (Way(right), Way(corner)));
        foreach (var unseen in (KVR_OffScreenIndicator[])[Mark(0, 0, 10), Mark(0, 0, -10), Mark(30, 0, -10)])
            Assert.False(marks.indicators[unseen].Object.Active);
    }

    /// <summary>Degrees from the right: where its arrow points, to 45.</summary>
    float Way(KVR_OffScreenIndicator mark) =>
        MathF.Round(marks.indicators[mark].Get<EdgeArrow>()!.arrow!.LocalEuler.Z / 45) * 45;

    [Fact]
    public void Icons_go_with_the_switch_of_all_their_own_and_their_object()
    {
        var first = Mark(30, 0, 10);
        var second = Mark(-30, 0, 10);
        var icon = marks.indicators[first].Object;
        var all = World.New("Bridge").Add<KVR_OffScreenIndicatorBridge>();
        all.SetIndicatorStatusAsGlobal(false);
        game.Frames();
        Assert.False(icon.Active || marks.indicators[second].Object.Active);
        all.SetIndicatorStatusAsGlobal(true);
        game.Frames();
        Assert.True(icon.Active);

        first.SetShowIndicator(false);
        Assert.False(icon.Active);
        first.Object.SetActive(false);
        World.Destroy(second.Object);
        game.Frames();
        Assert.False(icon.Alive());
        Assert.Empty(marks.indicators);
        first.Object.SetActive(true);
        first.SetShowIndicator(true);
        game.Frames();
        Assert.Single(marks.indicators);
    }
}
