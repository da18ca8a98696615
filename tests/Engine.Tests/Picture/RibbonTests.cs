namespace Duskline.Engine.Tests.Picture;

public sealed class RibbonTests
{
    [Theory]
    [InlineData(0.1f)]
    [InlineData(1)]
    [InlineData(6)]
    public void Bullet_that_flies_past_the_eye_draws_a_thin_line(float beside)
    {
        using var game = new TestHost();
        var eye = World.New("Eye");
        eye.Tag = "MainCamera";
        eye.Add<Camera>();
        var line = World.New("Line").Add<Line>();
        (line.From, line.To) = (new(beside, 0, 40), new(beside, 0.2f, -40));
        game.Frames();
        var picture = PictureSystem.Here;
        picture.Prepare();
        var corners = picture.RibbonCorners;
        Assert.NotEmpty(corners);
        for (int i = 0; i < corners.Count; i += 6)
            for (float along = 0; along <= 1; along += 0.01f)
            {
                Vector3 left = Vector3.Lerp(corners[i].Position, corners[i + 5].Position, along),
                    right = Vector3.Lerp(corners[i + 1].Position, corners[i + 2].Position, along);
                Assert.InRange((right - left).Length() / ((left + right) / 2).Length(), 0, 0.01f);
            }
    }
}
