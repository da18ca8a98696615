namespace Duskline.Desktop.Tests;

public sealed class SharpnessTests
{
    readonly Sharpness sharpness = new();
    float scale = 2 / 3f;
    int switches;

    /// <summary>A frame takes the same for the game's things on each machine, and more for each pixel on slow ones.</summary>
    void Play(int frames, double fixedMs, double fullPictureMs)
    {
        for (int i = 0; i < frames; i++)
        {
            double disturbance = i % 12 == 0 ? 40 : 0;
            if (sharpness.Next(scale, fixedMs + fullPictureMs * scale * scale + disturbance) is { } next)
                (scale, switches) = (next, switches + 1);
        }
    }

    [Theory]
    [InlineData(2, 4, 1)]
    [InlineData(3, 15, 0.8f)]
    [InlineData(6, 18, 2 / 3f)]
    [InlineData(0, 37, 0.58f)]
    [InlineData(8, 30, 0.5f)]
    [InlineData(30, 90, 0.5f)]
    public void Picture_gets_as_fine_as_there_is_time_for_and_stays_so(
        double fixedMs,
        double fullPictureMs,
        float expected
    )
    {
        Play(1200, fixedMs, fullPictureMs);
        Assert.Equal(expected, scale);
        switches = 0;
        Play(2400, fixedMs, fullPictureMs);
        Assert.Equal(0, switches);
    }

    [Fact]
    public void Slow_street_costs_sharpness_at_once_and_a_quiet_one_brings_it_back()
    {
        Play(60, 8, 30);
        Assert.Equal(0.5f, scale);
        Play(1200, 2, 4);
        Assert.Equal(1, scale);
    }

    [Fact]
    public void Slow_start_of_a_level_is_made_good_within_seconds()
    {
        Play(60, 8.6, 30);
        Assert.Equal(0.5f, scale);
        Play(600, 8.6, 13);
        Assert.Equal(2 / 3f, scale);
    }

    [Fact]
    public void One_slow_second_that_nobody_feels_costs_no_sharpness()
    {
        Play(600, 8, 13);
        switches = 0;
        Play(60, 10.6, 13);
        Play(600, 8, 13);
        Assert.Equal(0, switches);
    }

    [Fact]
    public void At_home_the_picture_stays_sharp()
    {
        Assert.Equal(2 / 3f, sharpness.Next(0.5f, 30, isAtHome: true));
        for (int i = 0; i < 300; i++)
            Assert.Null(sharpness.Next(2 / 3f, 30, isAtHome: true));
    }
}
