namespace Duskline.Game.Tests.Levels;

/// <summary>The road again and again, as long as a player's evening, in game time.</summary>
public class TourTests(ITestOutputHelper output)
{
    [Fact(Explicit = true)]
    public void Half_an_hour_of_play_leaves_nothing_behind()
    {
        using var tour = new Tour { FallsEvery = 4 };
        Dictionary<string, int>? before = null;
        while (World.Clock.Now < 1800)
        {
            foreach (var _ in EnvironmentManager.Instance!.levelList)
                output.WriteLine(tour.PlaySegment().ToString());
            var now = Census.Take();
            output.WriteLine($"{World.Clock.Now:0} s, {GC.GetTotalMemory(true) / 1e6:0.0} MB, {now.Values.Sum()} things");
            if (before is not null)
                foreach (var (name, count) in now.OrderByDescending(one => one.Value - before.GetValueOrDefault(one.Key)).Take(60))
                    if (count > before.GetValueOrDefault(name))
                        output.WriteLine($"   {count - before.GetValueOrDefault(name),+6} {name} ({count})");
            before = now;
        }
    }
}
