namespace Duskline.Game;

/// <summary>Puts its object onto the ground below it.</summary>
public sealed class GroundPositionSetter : Component
{
    public bool SetStartPositionInAwake;

    /// <summary>It looks down from so far above.</summary>
    public float raycastStartHeight = 100;
    public float raycastDistance = 300;
    public float yOffset;
    public Layers groundMask = Layers.All;

    protected override void Awake()
    {
        if (SetStartPositionInAwake)
            RepositionToGround();
    }

    /// <summary>False if there is no ground.</summary>
    public bool RepositionToGround()
    {
        var from = Object.Position + Vector3.UnitY * raycastStartHeight;
        Span<Hit> hits = new Hit[64];
        int count = Physics.RaycastAll(
            from,
            -Vector3.UnitY,
            raycastDistance,
            groundMask,
            hits,
            triggers: false
        );
        float nearest = float.PositiveInfinity;
        foreach (var hit in hits[..count])
            if (hit.Distance < nearest && !IsOwn(hit.Collider.Object))
                nearest = hit.Distance;
        if (float.IsFinite(nearest))
        {
            Object.Position = Object.Position with { Y = from.Y - nearest + yOffset };
            return true;
        }
        Log.Warning(
            count > 0
                ? $"GroundPositionSetter: Only self/child colliders were hit for '{Object.Name}'."
                : $"GroundPositionSetter: No ground hit for '{Object.Name}'. Check raycast settings/layers.",
            this
        );
        return false;
    }

    bool IsOwn(SceneObject? struck)
    {
        for (; struck.Alive(); struck = struck.Parent)
            if (struck == Object)
                return true;
        return false;
    }
}
