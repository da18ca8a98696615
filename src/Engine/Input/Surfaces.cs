namespace Duskline.Engine;

/// <summary>Tells when a finger goes down on this rectangle.</summary>
public sealed class FingerDown : Component, IPointerDown
{
    public SceneEvent<Finger> OnDown = new();

    /// <summary>
    /// While the finger is held here the pointer is hidden and captured, so that dragging has no edge.
    /// </summary>
    public bool Captures = true;

    void IPointerDown.OnPointerDown(PointerEvent e)
    {
        if (!Enabled || e.Finger is not { } finger)
            return;
        if (Captures)
            World.System<InputSystem>().Capture(finger);
        OnDown.Raise(finger);
    }
}

/// <summary>Tells when a finger that went down on this rectangle is lifted, wherever that happens.</summary>
public sealed class FingerUp : Component, IPointerUp
{
    public SceneEvent<Finger> OnUp = new();

    void IPointerUp.OnPointerUp(PointerEvent e)
    {
        if (Enabled && e.Finger is { } finger)
            OnUp.Raise(finger);
    }
}

/// <summary>Hands on how far fingers are dragged, anywhere on the screen.</summary>
public sealed class FingerDrag : Component
{
    /// <summary>The event's value is the movement in screen widths times this.</summary>
    public float Multiplier = 1;
    public SceneEvent<Vector2> OnDelta = new();

    protected internal override void Update()
    {
        var fingers = World.System<InputSystem>().fingers;
        for (int i = 0; i < fingers.Count; i++)
            if (fingers[i].Delta != default)
                OnDelta.Raise(fingers[i].Delta * Multiplier);
    }
}

/// <summary>Turns its object by drag: left and right about the vertical, up and down within limits.</summary>
public sealed class DragLook : Component
{
    public float Pitch,
        Yaw;
    public float MinPitch = -40,
        MaxPitch = 40,
        MinYaw = -60,
        MaxYaw = 60;

    /// <summary>A drag over the whole width of the screen turns by 90 degrees times these two.</summary>
    public float Sensitivity = 1,
        Multiplier = 1;
    const float DegreesPerWidth = 90;

    protected internal override void Update()
    {
        var moved = Vector2.Zero;
        foreach (var finger in World.System<InputSystem>().fingers)
            moved += finger.Delta;
        if (moved == default)
            return;
        moved *= Sensitivity * Multiplier * DegreesPerWidth;
        Turn(Pitch - moved.Y, Yaw + moved.X);
    }

    /// <summary>As far as the limits allow. Up is negative: y up, z forward, left-handed.</summary>
    public void Turn(float pitch, float yaw)
    {
        Pitch = Math.Clamp(pitch, MinPitch, MaxPitch);
        Yaw = Math.Clamp(yaw, MinYaw, MaxYaw);
        Object.LocalRotation = Quaternion.CreateFromYawPitchRoll(
            Yaw * MathF.PI / 180,
            Pitch * MathF.PI / 180,
            0
        );
    }
}
