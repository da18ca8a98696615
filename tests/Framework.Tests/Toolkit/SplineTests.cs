using Duskline.Framework;

namespace Duskline.Tests.Toolkit;

public class SplineTests
{
    const float Frame = 1 / 60f;

    readonly List<string> diary = [];

    [Fact]
    public void One_run_stands_half_way_after_half_the_time_and_ends_once()
    {
        using var game = new TestHost();
        var way = Way(duration: 2);
        way.Play();
        game.Run(1);
        Assert.InRange(way.Object.Position.Z, 4.9f, 5.1f);
        game.Run(2);
        Assert.Equal(new(0, 0, 10), way.Object.Position);
        Assert.Equal(["start", "end"], diary);
    }

    [Theory]
    [InlineData(KVR_SplineAnim.PlayMode.OneShot, 10, "start end")]
    [InlineData(KVR_SplineAnim.PlayMode.Loop, 2.5f, "start end start")]
    [InlineData(KVR_SplineAnim.PlayMode.PingPong, 7.5f, "start end")]
    public void Frame_longer_than_the_way_goes_on_behind_its_end(
        KVR_SplineAnim.PlayMode mode,
        float place,
        string told
    )
    {
        using var game = new TestHost();
        var way = Way(duration: Frame / 1.25f);
        way.playMode = mode;
        way.Play();
        game.Frames(1);
        Assert.Equal(place, way.Object.Position.Z, 0.01f);
        Assert.Equal(told, string.Join(' ', diary));
    }

    [Fact]
    public void There_and_back_ends_at_both_ends_and_passes_each_place_on_both_ways()
    {
        using var game = new TestHost();
        var way = Way(duration: 1);
        way.playMode = KVR_SplineAnim.PlayMode.PingPong;
        Mark(way, 0.33f);
        way.Play();
        game.Run(2.2f);
        Assert.Equal(["start", "at 0.33", "end", "at 0.33", "end"], diary);
    }

    [Fact]
    public void Waits_at_the_start_for_its_delay()
    {
        using var game = new TestHost();
        var way = Way(duration: 10 * Frame);
        way.Object.Position = new(5);
        way.SetDelayStart(2.5f * Frame);
        way.Play();
        Assert.Equal(Vector3.Zero, way.Object.Position);
        game.Frames(3);
        Assert.Equal((0, 0), (way.Object.Position.Z, diary.Count));
        game.Frames(1);
        Assert.Equal(1, way.Object.Position.Z, 0.01f);
    }

    [Fact]
    public void Leans_and_grows_evenly_between_its_places()
    {
        using var game = new TestHost();
        var way = Way(duration: 1);
        way.rotationDataList = [new(), new() { normalizedValue = 1, rotationValue = 90 }];
        way.scaleDataList = [new() { normalizedValue = 1, scaleValue = new(3) }, new()];
        way.useScaleData = true;
        way.SetRange(0.5f, 0.5f);
        way.Play();
        Assert.Equal(45, way.Object.Euler.Z, 0.01f);
        Assert.Equal(2, way.Object.LocalScale.X, 0.01f);
        Assert.Equal(["start", "end"], diary);
    }

    [Fact]
    public void Who_sends_it_off_again_at_the_end_is_obeyed()
    {
        using var game = new TestHost();
        var way = Way(duration: 0.5f);
        way.OnAnimationEnd.Add(way.Play);
        way.Play();
        game.Run(0.7f);
        Assert.InRange(way.Object.Position.Z, 2, 5);
        way.Stop(snapToBoundary: true);
        game.Run(1);
        Assert.Equal(10, way.Object.Position.Z, 0.01f);
    }

    [Fact]
    public void Refuses_to_go_without_a_way_or_time()
    {
        using var game = new TestHost();
        var way = Way(duration: 0);
        way.Play();
        game.Log.Expect("KVR_SplineAnim on 'Truck' requires duration > 0.");
        way.SetDuration(0);
        way.splineContainer = null;
        way.Play();
        game.Log.Expect("KVR_SplineAnim on 'Truck' requires a spline container.");
        Assert.Empty(diary);
    }

    KVR_SplineAnim Way(float duration)
    {
        var road = World.New("Road").Add<Spline>();
        road.Points = [Vector3.Zero, new(0, 0, 5), new(0, 0, 10)];
        var way = World.New("Truck").Add<KVR_SplineAnim>();
        (way.splineContainer, way.duration) = (road, duration);
        way.OnAnimationStart.Add(() => diary.Add("start"));
        way.OnAnimationEnd.Add(() => diary.Add("end"));
        return way;
    }

    void Mark(KVR_SplineAnim way, float at)
    {
        var point = new KVR_SplineAnim.NormalizedEventPoint { normalized = at };
        point.onReached.Add(() => diary.Add(FormattableString.Invariant($"at {at}")));
        way.normalizedEvents.Add(point);
    }
}
