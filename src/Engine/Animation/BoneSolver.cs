namespace Duskline.Engine;

/// <summary>Corrects bones after the animation and the game's own code have had their say.</summary>
public abstract class BoneSolver : Component
{
    /// <summary>
    /// Solvers work in this order: the body turns first, then the head, then the hand reaches for the
    /// gun; what hangs loose comes last.
    /// </summary>
    internal abstract int Rank { get; }

    internal abstract void Solve();

    protected internal override void OnEnable() => World.System<AnimationSystem>().Add(this);

    protected internal override void OnDisable() => World.System<AnimationSystem>().Remove(this);

    /// <summary>The bones that content names, or else those of the usual names.</summary>
    private protected SceneObject[] Named(SceneObject[] bones, params ReadOnlySpan<string> usual)
    {
        if (bones.Length > 0)
            return bones;
        var found = new List<SceneObject>(usual.Length);
        foreach (string name in usual)
            if (Object.FindBelow(name) is { } bone)
                found.Add(bone);
        return [.. found];
    }
}
