namespace Duskline.Engine;

/// <summary>What a finger does to the canvas.</summary>
/// <param name="Finger">None while the mouse only passes over.</param>
/// <param name="Position">In canvas units, from the bottom left of the screen.</param>
/// <param name="Delta">Moved since the last frame, in canvas units.</param>
/// <param name="Camera">The one that draws the canvas that was hit; none on an overlay.</param>
/// <param name="Answers">False within a group that isn't interactable: nothing may come of it.</param>
public readonly record struct PointerEvent(
    Finger? Finger,
    Vector2 Position,
    Vector2 Delta,
    Camera? Camera,
    bool Answers = true
);

// Each call goes to the nearest object upwards that takes it, and there to every component that does.

/// <summary>Common to all of them: a component with any makes its rectangle take taps.</summary>
public interface IPointer;

/// <summary>Wants to know when the pointer comes over it.</summary>
public interface IPointerEnter : IPointer
{
    void OnPointerEnter(PointerEvent e);
}

/// <summary>Wants to know when the pointer leaves it.</summary>
public interface IPointerExit : IPointer
{
    void OnPointerExit(PointerEvent e);
}

/// <summary>Wants to know when a finger is put on it.</summary>
public interface IPointerDown : IPointer
{
    void OnPointerDown(PointerEvent e);
}

/// <summary>Comes wherever the finger is lifted, to the object that was pressed.</summary>
public interface IPointerUp : IPointer
{
    void OnPointerUp(PointerEvent e);
}

/// <summary>Wants to know when it is tapped.</summary>
public interface IPointerClick : IPointer
{
    void OnPointerClick(PointerEvent e);
}

/// <summary>The finger that was pressed here or on a child has moved.</summary>
public interface IPointerDrag : IPointer
{
    void OnPointerDrag(PointerEvent e);
}

/// <summary>The wheel was turned over it; one notch is 1, up is positive.</summary>
public interface IPointerWheel : IPointer
{
    void OnPointerWheel(float notches);
}
