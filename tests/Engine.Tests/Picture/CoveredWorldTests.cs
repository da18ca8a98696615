namespace Duskline.Engine.Tests.Picture;

public class CoveredWorldTests
{
    [Fact]
    public void Behind_a_window_the_world_is_drawn_anew_only_when_its_picture_is_wrong()
    {
        using var game = new TestHost();
        World.New("Camera").Add<Camera>();
        World.New("Sun").Add<Light>();
        var picture = PictureSystem.Here;
        Assert.Equal((false, true), Next());
        picture.Covers++;
        Assert.True(Next().Stays);

        picture.Shadows = false;
        Assert.Equal((false, false), Next());
        Assert.True(Next().Stays);
        picture.Shadows = true;
        Assert.Equal((false, true), Next());

        picture.IsOutdated = true; // the window has another size
        Assert.Equal((false, true), Next());
        Assert.True(Next().Stays);
        picture.Covers--;
        Assert.Equal((false, true), Next());

        (bool Stays, bool Shadows) Next()
        {
            picture.Prepare();
            return (picture.Views[0].Stays, picture.Views[0].Shadows);
        }
    }
}
