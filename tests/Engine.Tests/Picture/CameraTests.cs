namespace Duskline.Engine.Tests;

public sealed class CameraTests
{
    [Theory]
    [InlineData(0, 0, 10, 960, 540)]
    [InlineData(-100, 0, 1, 0, 540)]
    [InlineData(0.3f, 0, -5, 1920, 540)] // behind him: from the side on which it lies
    [InlineData(0, -1.6f, 0, 960, 0)] // his own feet, through a telescope
    public void What_flies_over_the_canvas_begins_in_the_picture(float x, float y, float z, float across, float up)
    {
        using var game = new TestHost();
        Screen.SetPixels(1920, 1080);
        var eye = World.New("Eye").Add<Camera>();
        Assert.Equal(new(across, up, 0), eye.WorldToCanvas(new(x, y, z)));
    }

    [Fact]
    public void Each_preview_stands_in_its_own_sun()
    {
        using var game = new TestHost();
        var preview = Layers.Of(PictureLayers.Preview);
        for (int number = 0; number < 3; number++)
        {
            var stage = World.New($"Stage {number}");
            stage.Position = new(100 * number, -1000, 0);
            var eye = World.New("Eye", stage).Add<Camera>();
            (eye.Layers, eye.Clear, eye.Target) = (preview, Background.Colour, new(8, 8));
            var sun = World.New("Sun", stage).Add<Light>();
            (sun.Layers, sun.Intensity) = (preview, number);
        }
        var picture = PictureSystem.Here;
        picture.Prepare();
        Assert.Equal([0, 1, 2], picture.Views.Select(view => MathF.Round(view.SunColour.X / 2.75f)));
    }
}
