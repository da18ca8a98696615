namespace Duskline.Engine;

/// <summary>
/// Plays all animators once a frame, and later, when the game has had its say, the solvers in their order.
/// </summary>
sealed class AnimationSystem : IWorldSystem
{
    readonly List<Animator> animators = [];
    readonly List<BoneSolver> solvers = [];

    public void Attach(World world)
    {
        world.On(Phase.Animation, Play);
        world.On(Phase.InverseKinematics, Solve);
    }

    public void Add(Animator animator) => animators.Add(animator);

    public void Remove(Animator animator) => animators.Remove(animator);

    public void Add(BoneSolver solver)
    {
        int at = solvers.Count;
        while (at > 0 && solvers[at - 1].Rank > solver.Rank)
            at--;
        solvers.Insert(at, solver);
    }

    public void Remove(BoneSolver solver) => solvers.Remove(solver);

    // Clip events may add or take away animators while the list is walked; nobody may be played twice or left
    // out.
    readonly List<Animator> round = [];

    void Play()
    {
        round.AddRange(animators);
        foreach (var animator in round)
            if (animator.Alive() && animator.IsActiveAndEnabled)
                animator.Play();
        round.Clear();
    }

    void Solve()
    {
        foreach (var solver in solvers)
            if (solver.Alive())
                solver.Solve();
    }
}
