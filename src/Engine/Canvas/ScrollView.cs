namespace Duskline.Engine;

/// <summary>
/// Moves its content up and down by drag and wheel, with inertia, and springs back past the ends. A drag of
/// over twelve units that began on a button inside scrolls and swallows that button's click.
/// </summary>
public sealed class ScrollView : Component, IPointerDrag, IPointerUp, IPointerWheel
{
    const float Friction = 5,
        Spring = 12,
        WheelSpeed = 900;

    /// <summary>Hangs at the top of this rectangle and is as high as what it holds.</summary>
    public Rect Content = null!;

    float speed,
        moved,
        last;
    bool held;

    /// <summary>
    /// How far the content has been pushed up, in canvas units. Setting it stops the inertia.
    /// </summary>
    public float Offset
    {
        get => Content.At.Y;
        set
        {
            Content.At = new(Content.At.X, value);
            (speed, last) = (0, value);
        }
    }

    /// <summary>The largest offset at which it rests.</summary>
    public float Range => Get<Rect>() is { } view ? Math.Max(0, Content.Height - view.Height) : 0;

    /// <summary>Scrolls as far as it takes to see the whole of a part of its content.</summary>
    public void Reveal(Rect part, float seconds = 0)
    {
        if (Get<Rect>() is not { } view)
            return;
        // Room for what glows around it.
        const float edge = 14;
        float below = view.Bounds.Min.Y + edge - part.Bounds.Min.Y,
            above = part.Bounds.Max.Y + edge - view.Bounds.Max.Y;
        float way = below > 0 ? below : -Math.Max(0, above);
        float goal = Math.Clamp(Offset + way, 0, Range);
        if (seconds <= 0)
            Offset = goal;
        else if (goal != Offset)
            Tween.Value(() => Offset, value => Offset = value, goal, seconds).RealTime().Link(this);
    }

    float Beyond(float offset) => offset - Math.Clamp(offset, 0, Range);

    void IPointerDrag.OnPointerDrag(PointerEvent e)
    {
        // Its own upwards: a list that lies on its side scrolls sideways.
        float along = Vector2.Dot(e.Delta, Vector3.Transform(Vector3.UnitY, Object.Rotation).AsVector2());
        if (!Content.Alive() || MathF.Abs(along) < 1e-3f && !held)
            return;
        held = true;
        float offset = Offset,
            step = Beyond(offset) == 0 ? along : along * 0.4f;
        moved += step;
        Move(offset + step);
    }

    void IPointerUp.OnPointerUp(PointerEvent e) => held = false;

    void IPointerWheel.OnPointerWheel(float notches) => speed -= notches * WheelSpeed;

    protected internal override void OnDisable() => (held, speed) = (false, 0);

    protected internal override void LateUpdate()
    {
        if (!Content.Alive())
            return;
        float offset = Offset,
            seconds = Math.Clamp(Clock.UnscaledDelta, 1e-4f, 0.1f);
        if (offset != last && !held)
            speed = 0; // code has moved the content
        if (held)
        {
            speed = speed * 0.6f + moved / seconds * 0.4f;
            moved = 0;
            last = offset;
            return;
        }
        float beyond = Beyond(offset);
        if (speed == 0 && beyond == 0)
        {
            last = offset;
            return;
        }
        offset += speed * seconds;
        speed *= MathF.Exp(-seconds * (beyond == 0 ? Friction : Friction + 14));
        if (MathF.Abs(speed) < 2)
            speed = 0;
        beyond = Beyond(offset);
        offset -= MathF.Abs(beyond) < 0.3f ? beyond : beyond * (1 - MathF.Exp(-seconds * Spring));
        Move(offset);
    }

    void Move(float offset)
    {
        Content.At = new(Content.At.X, offset);
        last = offset;
    }
}
