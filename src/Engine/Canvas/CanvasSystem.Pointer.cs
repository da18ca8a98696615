namespace Duskline.Engine;

/// <summary>What one finger has pressed on the canvas.</summary>
sealed class PointerState
{
    public SceneObject? Down,
        Up,
        Click,
        Dragged;
    public Camera? Camera;
    public float Travelled;
    public bool Answers,
        Clicks;
}

public sealed partial class CanvasSystem
{
    /// <summary>A drag longer than this that a scroll view has taken is no click.</summary>
    const float ClickReach = 12;

    readonly record struct Hit(SceneObject Object, bool Answers, Camera? Camera);

    SceneObject? hovered;

    /// <summary>What lies on top at a place on the screen and takes taps; none if it is the world.</summary>
    [LiveOrNull]
    public SceneObject? At(Vector2 point) => Find(point)?.Object;

    /// <summary>Nothing lies over its middle, no popup either.</summary>
    public bool IsOpen(SceneObject part)
    {
        if (part.Get<Rect>() is not { } rect)
            return false;
        for (var hit = At(rect.Centre.AsVector2()); hit.Alive(); hit = hit.Parent)
            if (hit == part)
                return true;
        return false;
    }

    Hit? Find(Vector2 point)
    {
        Settle();
        Sort();
        var pixel = ToPixels(point);
        Hit? cover = null;
        for (int i = sheets.Count - 1; i >= 0; i--)
        {
            var sheet = sheets[i];
            if (!Look(sheet.Canvas) || Find(sheet.Rect, pixel, sheet.Answers, true) is not { } hit)
                continue;
            hit = hit with { Camera = eye is null ? sheet.Canvas?.Camera : sheet.Canvas?.Eye };
            if (cover is { } above)
                return GivesWay.Lets(above.Object, Owner<IPointerClick>(hit.Object)) ? hit : cover;
            if (hit.Object.Get<GivesWay>() is null)
                return hit;
            cover = hit;
        }
        return cover;
    }

    Hit? Find(Rect rect, Vector2 pixel, bool answers, bool isSheet)
    {
        if (!isSheet && rect.canvas is { } canvas && (!canvas.on || canvas.OverridesSorting))
            return null;
        if (rect.group is { } group)
        {
            if (!group.Blocks)
                return null;
            answers &= group.Interactable;
        }
        bool inside = PlaneFor(rect).Back(pixel, out var local) && rect.Holds(local);
        if (rect.clips && !inside)
            return null;
        for (int i = rect.children.Count - 1; i >= 0; i--)
            if (Find(rect.children[i], pixel, answers, false) is { } hit)
                return hit;
        return inside && TakesFingers(rect) ? new(rect.owner, answers, null) : null;
    }

    static bool TakesFingers(Rect rect)
    {
        foreach (var graphic in rect.graphics)
            if (graphic.Catches)
                return true;
        foreach (var component in rect.owner.components)
            if (component is IPointer && component.on && component is not Slider { Interactable: false })
                return true;
        return false;
    }

    /// <summary>The nearest object upwards that has a handler of this kind.</summary>
    [LiveOrNull]
    static SceneObject? Owner<T>(SceneObject? from)
        where T : class
    {
        for (var o = from; o is not null; o = o.parent)
            foreach (var component in o.components)
                if (component is T && component.on)
                    return o;
        return null;
    }

    /// <summary>
    /// Every handler on the object, also those that go off meanwhile: the finger that is down must get its
    /// "up".
    /// </summary>
    void Tell<T>(SceneObject? target, PointerEvent e, Action<T, PointerEvent> call)
        where T : class
    {
        if (!target.Alive())
            return;
        for (int i = 0; i < target.components.Count; i++)
            if (target.components[i] is T handler && target.components[i].IsLive)
                try
                {
                    call(handler, e);
                }
                catch (Exception error)
                {
                    World.Report(error, handler);
                }
    }

    internal void Press(Finger finger)
    {
        if (Find(finger.Position) is not { } h)
            return;
        var state = finger.pointer;
        (state.Camera, state.Answers, state.Clicks) = (h.Camera, h.Answers, h.Answers);
        state.Down = Owner<IPointerDown>(h.Object);
        state.Up = Owner<IPointerUp>(h.Object);
        state.Click = Owner<IPointerClick>(h.Object);
        state.Dragged = Owner<IPointerDrag>(h.Object);
        if (state.Click is not null)
            foreach (var component in state.Click.components)
                if (component is Button button)
                    button.armed = h.Answers && button.on && button.Interactable;
        Hover(finger.Position, h);
        Tell<IPointerDown>(state.Down, Event(finger), static (x, e) => x.OnPointerDown(e));
    }

    /// <summary>What a finger on the button does, for keys: everything beside it that waits for taps hears of it.</summary>
    internal void Tap(Button button)
    {
        button.armed = button.Interactable;
        Tell<IPointerClick>(button.Object, default, static (x, e) => x.OnPointerClick(e));
    }

    internal void Drag(Finger finger)
    {
        var state = finger.pointer;
        if (!state.Dragged.Alive())
            return;
        var e = Event(finger);
        state.Travelled += e.Delta.Length();
        if (state.Travelled > ClickReach && state.Dragged.Get<ScrollView>() is not null)
            state.Clicks = false;
        Tell<IPointerDrag>(state.Dragged, e, static (x, e) => x.OnPointerDrag(e));
    }

    internal void Lift(Finger finger)
    {
        var state = finger.pointer;
        var e = Event(finger);
        var clicked = state.Clicks ? Owner<IPointerClick>(Find(finger.Position)?.Object) : null;
        Tell<IPointerUp>(state.Up, e, static (x, e) => x.OnPointerUp(e));
        if (clicked is not null && clicked == state.Click)
            Tell<IPointerClick>(clicked, e, static (x, e) => x.OnPointerClick(e));
        if (finger.Id != InputSystem.Mouse)
            Hover(null, e);
    }

    internal void Wheel(Vector2 at, float notches)
    {
        if (Owner<IPointerWheel>(At(at)) is { } target)
            foreach (var component in target.components)
                (component as IPointerWheel)?.OnPointerWheel(notches);
    }

    internal void Hover(Vector2 at) => Hover(at, Find(at));

    void Hover(Vector2 at, Hit? hit) =>
        Hover(Owner<IPointerEnter>(hit?.Object), new PointerEvent(null, at, default, hit?.Camera));

    void Hover(SceneObject? now, PointerEvent e)
    {
        if (now == hovered)
            return;
        var left = hovered;
        hovered = now;
        Tell<IPointerExit>(left, e, static (x, e) => x.OnPointerExit(e));
        Tell<IPointerEnter>(now, e, static (x, e) => x.OnPointerEnter(e));
    }

    static PointerEvent Event(Finger finger) =>
        new(
            finger,
            finger.Position,
            finger.Delta * Screen.Width,
            finger.pointer.Camera,
            finger.pointer.Answers
        );
}
