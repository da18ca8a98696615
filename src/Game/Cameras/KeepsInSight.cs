namespace Duskline.Game;

/// <summary>
/// Draws a following view nearer while something hides whom it follows, and lets it back slowly.
/// </summary>
public sealed class KeepsInSight : Component
{
    /// <summary>Metres above his feet; who shows his head is not lost.</summary>
    const float Head = 1.5f;

    /// <summary>Metres before a wall, so that the view does not cut into it.</summary>
    const float BeforeWall = 0.35f;
    public SceneObject? target;
    public Layers walls;

    /// <summary>Of the whole way back, in a second.</summary>
    public float backPerSecond = 1.2f;

    Vector3 wanted;
    Vector3 placed;
    float share = 1;

    protected override void Awake() => wanted = placed = Object.LocalPosition;

    protected override void LateUpdate()
    {
        if (target.OrNull() is not { } soldier || Object.Parent.OrNull() is not { } rig)
            return;
        // Stops choose height and distance for the way to them, never the side.
        if (Object.LocalPosition != placed)
            wanted = Object.LocalPosition with { X = wanted.X };
        var head = soldier.Position + Vector3.UnitY * Head;
        var place = rig.ToWorld(wanted);
        float free = Physics.Linecast(head, place, walls, out var hit, triggers: false)
            ? Math.Max(0, Vector3.Distance(head, hit.Point) - BeforeWall) / Vector3.Distance(head, place)
            : 1;
        share = Math.Min(free, share + backPerSecond * Clock.Delta);
        Object.LocalPosition = placed = share < 1 ? rig.ToLocal(Vector3.Lerp(head, place, share)) : wanted;
    }
}
