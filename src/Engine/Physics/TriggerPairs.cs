using System.Runtime.InteropServices;

namespace Duskline.Engine;

/// <summary>
/// Tells both sides when something enters, stays in or leaves a trigger. Judged once a physics step.
/// </summary>
sealed class TriggerPairs(PhysicsSystem physics)
{
    enum Change : byte
    {
        Exit,
        Enter,
        Stay,
    }

    struct Pair
    {
        public Collider A;
        public Collider B;
        public int Seen;
    }

    readonly record struct Event(Change Change, long Key, Collider A, Collider B);

    readonly Dictionary<long, Pair> pairs = [];
    readonly List<Event> events = [];
    readonly List<long> gone = [];
    Collider?[] touching = new Collider?[256];
    int step;

    /// <summary>The same for (a, b) and (b, a); sorts by age.</summary>
    internal static long Key(Collider a, Collider b) =>
        a.Id < b.Id ? (long)a.Id << 32 | (uint)b.Id : (long)b.Id << 32 | (uint)a.Id;

    /// <summary>
    /// The collider was switched off: its pairs end without a word, and if it comes back inside, it enters
    /// again.
    /// </summary>
    public void Forget(Collider collider)
    {
        if (pairs.Count == 0)
            return;
        foreach (var (key, pair) in pairs)
            if (pair.A == collider || pair.B == collider)
                gone.Add(key);
        foreach (long key in gone)
            pairs.Remove(key);
        gone.Clear();
    }

    public void Judge()
    {
        step++;
        events.Clear();
        physics.Colliders.Sync();
        if (touching.Length < physics.Colliders.Count)
            touching = new Collider?[physics.Colliders.Count * 2];
        foreach (var collider in physics.Colliders.All)
            if (collider is { IsTrigger: true, Counts: true })
                Judge(collider);
        foreach (var (key, pair) in pairs)
            if (pair.Seen != step)
                events.Add(new(Change.Exit, key, pair.A, pair.B));
        foreach (var e in events)
            if (e.Change == Change.Exit)
                pairs.Remove(e.Key);
        events.Sort(
            static (a, b) => a.Change != b.Change ? a.Change.CompareTo(b.Change) : a.Key.CompareTo(b.Key)
        );
        // All is judged before the first call: a volume that switches itself off in it does not silence the
        // other side.
        foreach (var e in events)
        {
            Tell(e.A, e.B, e.Change);
            Tell(e.B, e.A, e.Change);
        }
    }

    void Judge(Collider trigger)
    {
        uint layers = physics.CollidesWith(trigger.Object.Layer);
        int number = physics.Colliders.Entering(trigger, layers, touching);
        for (int i = 0; i < number; i++)
        {
            var other = touching[i]!;
            // Two triggers find each other twice.
            if (other.IsTrigger && other.Id < trigger.Id || physics.Ignores(trigger, other))
                continue;
            long key = Key(trigger, other);
            ref var pair = ref CollectionsMarshal.GetValueRefOrAddDefault(pairs, key, out bool known);
            pair.A = trigger;
            pair.B = other;
            pair.Seen = step;
            events.Add(new(known ? Change.Stay : Change.Enter, key, trigger, other));
        }
    }

    void Tell(Collider self, Collider other, Change change)
    {
        if (!self.IsLive || !other.IsLive || change == Change.Stay && !(self.Counts && other.Counts))
            return;
        var carrier = self.Body?.Object;
        Tell(self.Object, other, change);
        if (carrier is not null && carrier != self.Object)
            Tell(carrier, other, change);
    }

    void Tell(SceneObject receiver, Collider other, Change change)
    {
        var components = receiver.components;
        for (int i = 0; i < components.Count; i++)
        {
            var component = components[i];
            if (!component.awake || !component.IsLive)
                continue;
            try
            {
                if (change == Change.Enter)
                    component.OnTriggerEnter(other);
                else if (change == Change.Exit)
                    component.OnTriggerExit(other);
                else
                    component.OnTriggerStay(other);
            }
            catch (Exception e)
            {
                World.Report(e, component);
            }
        }
    }
}
