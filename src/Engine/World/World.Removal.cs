namespace Duskline.Engine;

public sealed partial class World
{
    List<EngineObject> destroyed = [];
    List<EngineObject>? spareDestroyed;
    readonly List<(EngineObject Target, double Due, bool RealTime)> destroyedLater = [];

    /// <summary>
    /// Takes an object or a single component out of the game. It counts as none from now on; its name,
    /// fields and components can still be read until the frame's removal phase.
    /// </summary>
    public static void Destroy(EngineObject? target)
    {
        if (!target.Alive())
            return;
        if (target is Component component)
        {
            component.destroyAsked = true;
            component.fate = EngineObject.Fate.Doomed;
        }
        else if (target is SceneObject top)
        {
            top.destroyAsked = true;
            top.SetFate(EngineObject.Fate.Doomed);
        }
        Current.destroyed.Add(target);
        Current.TreeVersion++;
        if (!App.IsPlaying)
            Current.RemoveDestroyed();
    }

    /// <summary>
    /// The same after some seconds of game time (or of real time), also while it is inactive.
    /// </summary>
    public static void Destroy(EngineObject? target, float seconds, bool realTime = false)
    {
        if (!target.Alive())
            return;
        double now = realTime ? Clock.UnscaledNow : Clock.Now;
        Current.destroyedLater.Add((target, now + seconds, realTime));
    }

    void DestroyDue()
    {
        int kept = 0;
        for (int i = 0; i < destroyedLater.Count; i++)
        {
            var (target, due, realTime) = destroyedLater[i];
            if (due <= (realTime ? clock.UnscaledNow : clock.Now))
                Destroy(target);
            else if (target.Alive())
                destroyedLater[kept++] = destroyedLater[i];
        }
        destroyedLater.RemoveRange(kept, destroyedLater.Count - kept);
    }

    /// <summary>
    /// All OnDisable, then all OnDestroy, then out of the tree; again for what those calls destroyed.
    /// </summary>
    void RemoveDestroyed()
    {
        if (destroyedLater.Count > 0)
            DestroyDue();
        const int mostRounds = 100;
        for (int round = 0; destroyed.Count > 0 && round < mostRounds; round++)
        {
            var leaving = BorrowList();
            var gone = destroyed;
            destroyed = spareDestroyed ?? [];
            spareDestroyed = null;
            foreach (var target in gone)
                if (target is SceneObject top)
                    Leave(top, leaving);
                else
                    Leave((Component)target, leaving);

            foreach (var component in leaving)
            {
                Disable(component);
                timedCalls.CancelAll(component);
                routines.StopAll(component);
            }
            foreach (var component in leaving)
                if (component.awake)
                    Call(component, Callbacks.OnDestroy);

            foreach (var component in leaving)
                component.fate = EngineObject.Fate.Removed;
            foreach (var target in gone)
                TakeOut(target);
            TreeVersion++;
            ReturnList(leaving);
            gone.Clear();
            spareDestroyed = gone;
        }
    }

    static void Leave(SceneObject at, List<Component> leaving)
    {
        if (at.fate >= EngineObject.Fate.Leaving)
            return;
        at.fate = EngineObject.Fate.Leaving;
        at.active = false;
        foreach (var component in at.components)
            Leave(component, leaving);
        foreach (var child in at.children)
            Leave(child, leaving);
    }

    static void Leave(Component component, List<Component> leaving)
    {
        if (component.fate >= EngineObject.Fate.Leaving)
            return;
        component.fate = EngineObject.Fate.Leaving;
        leaving.Add(component);
    }

    static void TakeOut(EngineObject target)
    {
        if (target is SceneObject top)
        {
            top.Siblings.Remove(top);
            MarkRemoved(top);
        }
        else if (target is Component component)
        {
            component.owner.components.Remove(component);
        }
    }

    static void MarkRemoved(SceneObject at)
    {
        at.fate = EngineObject.Fate.Removed;
        foreach (var child in at.children)
            MarkRemoved(child);
        // Whoever still remembers one fallen soldier must not keep his whole street in memory.
        at.parent = null;
        at.children.Clear();
        at.components.Clear();
    }
}
