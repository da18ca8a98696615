/*
 * Works out one layer: its bone mask, its states and the exits between them, with target names
 * replaced by indices into States. The states are built first and get their exits afterwards.
 * Unknown bones, targets and parameters, and states that no exit leads to, are added to the plan's
 * Faults, and building goes on.
 */
namespace Duskline.Engine;

/// <summary>A layer of a controller, worked out.</summary>
sealed class LayerPlan
{
    public readonly string Name;
    public readonly float Weight;
    public readonly bool Additive;
    public readonly BoneMask Mask;
    public readonly StatePlan[] States;
    public readonly Exit[] Any;

    public LayerPlan(string name, AnimationLayer from, ControllerPlan plan)
    {
        (Name, Weight, Additive) = (name, from.Weight, from.Additive);
        foreach (var bone in from.Mask)
            if (plan.Skeleton.Find(bone) < 0)
                plan.Faults.Add($"{name}: no clip moves a bone '{bone}'");
        Mask = plan.Skeleton.Mask(from.Mask);
        string[] names = [.. from.States.Keys];
        // Same dictionary and order as names, so an index found in names also fits States.
        States = [.. from.States.Select(s => new StatePlan($"{name}/{s.Key}", s.Key, s.Value, plan))];
        Any = Exits(from.Any, name, names, plan);
        for (int i = 0; i < names.Length; i++)
            States[i].Exits = Exits(from.States[names[i]].To, $"{name}/{names[i]}", names, plan);
        if (States.Length == 0)
            plan.Faults.Add($"{name}: has no states");
        else
            ReportUnreachable(plan);
    }

    /// <summary>
    /// An unknown target drops the exit. An unknown parameter drops only its "or" part: without
    /// Foo, "Foo or Speed &gt; 2" still opens on Speed.
    /// </summary>
    static Exit[] Exits(Dictionary<string, string> to, string user, string[] names, ControllerPlan plan)
    {
        var exits = new List<Exit>();
        foreach (var (target, text) in to)
        {
            int state = Array.IndexOf(names, target);
            if (state < 0)
                plan.Faults.Add($"{user}: no state '{target}'");
            else
                exits.Add(new(state, Condition.Parse(text, p => plan.Find(p, user))));
        }
        return [.. exits];
    }

    /// <summary>
    /// Walks from state 0, where LayerPlayer starts, and from the targets of Any. Conditions are
    /// not weighed: an exit counts even if it can never open. Needs at least one state.
    /// </summary>
    void ReportUnreachable(ControllerPlan plan)
    {
        var reached = new HashSet<int>();
        Visit(0);
        foreach (var exit in Any)
            Visit(exit.State);
        for (int i = 0; i < States.Length; i++)
            if (!reached.Contains(i))
                plan.Faults.Add($"{Name}/{States[i].Name}: nothing leads to this state");

        void Visit(int state)
        {
            // Stops at states already seen, so loops such as idle to run to idle come to an end.
            if (!reached.Add(state))
                return;
            foreach (var exit in States[state].Exits)
                Visit(exit.State);
        }
    }
}

/// <summary>The way into another state, open while its condition holds.</summary>
readonly record struct Exit(int State, Condition When);
