namespace Duskline.Game;

/// <summary>Ground to walk on in a scene of one place, where no road is laid.</summary>
public sealed class WalkableArea : Component
{
    public Vector3 Size = new(40, 8, 60);
    Vector3 min;

    protected override void OnEnable()
    {
        min = Object.Position - Size / 2;
        Nav.Add(min, min + Size);
    }

    protected override void Start() => Nav.ScanAll();

    protected override void OnDisable() => Nav.Clear(min, min + Size);
}
