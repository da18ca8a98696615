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
}
