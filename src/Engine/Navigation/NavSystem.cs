using System.Runtime.InteropServices;

namespace Duskline.Engine;

/// <summary>The walkable ground of one world and all who walk on it.</summary>
sealed class NavSystem : IWorldSystem
{
    const float ScanMs = 1;
    const float SearchMs = 1;

    /// <summary>Seconds.</summary>
    const float LongestStep = 0.034f;

    readonly List<PathFollower> followers = [];
    readonly List<PathFollower> waiting = [];

    /// <summary>They found no way while a part of the ground was still being looked at.</summary>
    readonly List<PathFollower> tooEarly = [];
    World world = null!;

    public NavGrid Grid { get; private set; } = null!;
    public PathSearch Search { get; private set; } = null!;
    public List<NavWindow?> Graphs { get; } = [new()];
    public Queue<Func<bool, bool>> Work { get; } = [];
    public ReadOnlySpan<PathFollower> Followers => CollectionsMarshal.AsSpan(followers);

    public void Attach(World world)
    {
        this.world = world;
        Grid = new(world.System<PhysicsSystem>().Colliders);
        Search = new(Grid);
        world.On(Phase.PathFollowers, Frame);
    }

    public void Add(PathFollower follower) => followers.Add(follower);

    public void Remove(PathFollower follower)
    {
        followers.Remove(follower);
        CancelSearch(follower);
    }

    /// <summary>Whoever asked first is served first; a long way may take some frames.</summary>
    public void WantSearch(PathFollower follower)
    {
        CancelSearch(follower);
        waiting.Add(follower);
    }

    public void CancelSearch(PathFollower follower)
    {
        tooEarly.Remove(follower);
        int at = waiting.IndexOf(follower);
        if (at < 0)
            return;
        if (at == 0)
            Search.Stop();
        waiting.RemoveAt(at);
    }

    void Frame()
    {
        bool isComplete = Grid.Update(ScanMs);
        Continue(atOnce: false);
        if (isComplete)
        {
            waiting.AddRange(tooEarly);
            tooEarly.Clear();
        }
        FindPaths(isComplete);
        // A long frame in several steps: quick people would run past corners and come back.
        int steps = (int)MathF.Ceiling(world.clock.Delta / LongestStep);
        for (int i = 0; i < steps; i++)
            Step(world.clock.Delta / steps);
        // Its listeners may switch followers on and off.
        for (int i = 0; i < followers.Count; i++)
            followers[i].TellArrival();
    }

    void Step(float seconds)
    {
        // All decide before anyone moves, or the first in the list would always give way.
        foreach (var follower in Followers)
            follower.Plan(seconds);
        foreach (var follower in Followers)
            follower.Avoid(seconds);
        foreach (var follower in Followers)
            follower.Move(seconds);
        foreach (var follower in Followers)
            follower.KeepApart();
    }

    public void Continue(bool atOnce)
    {
        while (Work.TryPeek(out var step) && IsDone(step, atOnce))
        {
            Work.Dequeue();
            if (!atOnce)
                return;
        }
    }

    static bool IsDone(Func<bool, bool> step, bool atOnce)
    {
        try
        {
            return step(atOnce);
        }
        catch (Exception e)
        {
            World.Report(e, null);
            return true;
        }
    }

    void FindPaths(bool isComplete)
    {
        int cells = PathSearch.CellsIn(SearchMs);
        while (waiting.Count > 0 && cells > 0)
        {
            var follower = waiting[0];
            if (!Search.IsRunning)
                Search.Start(follower.Object.Position, follower.Destination);
            if (!Search.Continue(ref cells))
                return;
            waiting.RemoveAt(0);
            if (Search.Result.Count > 0 || isComplete)
                follower.Take(Search.Result);
            else
                tooEarly.Add(follower);
        }
    }
}
