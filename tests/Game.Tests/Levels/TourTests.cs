namespace Duskline.Game.Tests.Levels;

/// <summary>The road again and again. Memory has to stay as it is after the first round.</summary>
public class TourTests(ITestOutputHelper output)
{
    /// <summary>Share by which one round's end may differ from the last one's: another window, another gun on the ground.</summary>
    const float Chance = 1.04f;

    [Fact]
    public void One_street_again_and_again_leaves_nothing_behind()
    {
        using var tour = new Tour();
        EnvironmentManager.Instance!.levelList.RemoveAll(segment => segment.ID != "street_1");
        Play(tour, rounds: 5);
    }

    [Fact]
    public void Road_grows_harder_and_chests_alone_pay_for_upgrades()
    {
        using var tour = new Tour(careless: true);
        PlayAll(tour);

        var (first, later, last) = (tour.Legs[..3], tour.Legs[3..], tour.Legs[^3..]);
        Assert.All(tour.Legs, leg => Assert.True(leg.IsFought, leg.Segment));
        // Sums only, and far from their limits: with eight seeds he never fell in the first places 11 to 17 times in the
        // others, and the last three hurt him 3.5 to 12 times as much as the first.
        Assert.InRange(first.Sum(leg => leg.Hits), 1, int.MaxValue);
        Assert.InRange(first.Sum(leg => leg.Falls), 0, 1);
        Assert.InRange(later.Sum(leg => leg.Falls), 2, later.Count * 2);
        Assert.True(last.Sum(leg => leg.Seconds) > first.Sum(leg => leg.Seconds));
        Assert.True(last.Sum(leg => leg.Damage) >= first.Sum(leg => leg.Damage) * 2);
        Assert.True(tour.Legs.Sum(leg => leg.Upgrades) * 2 >= tour.Legs.Count);
    }

    [Fact]
    public void Who_ducks_in_time_is_never_hit()
    {
        using var tour = new Tour();
        PlayAll(tour);
        Assert.All(tour.Legs, leg => Assert.Equal((leg.Segment, 0), (leg.Segment, leg.Hits)));
    }

    /// <summary>Runs only when asked for, like the one below.</summary>
    [Fact(Explicit = true)]
    public void Who_shoots_everybody_as_early_as_he_can_gets_through_all_places()
    {
        using var tour = new Tour(Wish.For("SEED", 1), eager: true);
        PlayAll(tour);
    }

    void PlayAll(Tour tour)
    {
        foreach (var _ in EnvironmentManager.Instance!.levelList)
            output.WriteLine(tour.PlaySegment().ToString());
    }

    /// <summary>
    /// Half an hour of game time, in a minute. It runs only when asked for, and tells how each segment went:
    /// <c>dotnet tests/Game.Tests/bin/Release/net10.0/Duskline.Game.Tests.dll -explicit only -class "*TourTests"
    /// -showLiveOutput</c>
    /// </summary>
    [Fact(Explicit = true)]
    public void Half_an_hour_through_all_places_leaves_nothing_behind()
    {
        using var tour = new Tour(Wish.For("SEED", 1)) { FallsEvery = 4 };
        Play(tour, rounds: 6);
        Assert.True(World.Clock.Now > 1800);
    }

    void Play(Tour tour, int rounds)
    {
        // Of the fullest round so far: after a way home fewer streets stand behind him than after a revival.
        Dictionary<string, int>? before = null;
        for (int round = 0; round < rounds; round++)
        {
            // Each round ends at the end of the road, wherever the next one begins.
            do
                output.WriteLine(tour.PlaySegment().ToString());
            while (tour.Legs[^1].Segment != EnvironmentManager.Instance!.levelList[^1].ID);
            var census = new Census();
            int things = census.Counts.Values.Sum();
            output.WriteLine($"{World.Clock.Now:0} s, {GC.GetTotalMemory(true) / 1e6:0.0} MB, {things} things");
            // The first rounds bring what later ones use again, and so many streets stay behind him.
            if (before is not null && round > 2 && things > before.Values.Sum() * Chance)
                Assert.Fail(string.Join('\n', Grown(census, before)));
            if (before is null || things > before.Values.Sum())
                before = census.Counts;
        }
    }

    static IEnumerable<string> Grown(Census census, Dictionary<string, int> before) =>
        from one in census.Counts
        let more = one.Value - before.GetValueOrDefault(one.Key)
        where more > 0
        orderby more descending
        select $"{more} more {one.Key}, held by\n      {census.WayToRemoved(one.Key)}";
}
