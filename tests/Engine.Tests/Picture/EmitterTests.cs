namespace Duskline.Engine.Tests.Picture;

public class EmitterTests
{
    [Theory]
    [InlineData(1 / 60f)]
    [InlineData(0.2f)]
    public void Sparks_that_live_shorter_than_a_slow_frame_never_outlive_themselves(float frame)
    {
        using var game = new TestHost();
        var tip = World.New("Tip").Add<Emitter>();
        (tip.Loop, tip.Rate, tip.Life) = (true, 70, new(0.015f, 0.02f));
        tip.Play();
        game.Frames(2);
        for (int i = 0; i < 20; i++)
        {
            game.Stall(frame);
            var alive = tip.particles.AsSpan(0, tip.count).ToArray();
            Assert.InRange(alive.Length, 1, 2);
            Assert.All(alive, spark => Assert.True(spark.Age < spark.Life));
        }
    }
}
