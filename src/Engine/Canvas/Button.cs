namespace Duskline.Engine;

/// <summary>Raises its event when a finger is pressed and lifted on it.</summary>
public sealed class Button : Component, IPointerClick
{
    public SceneEvent OnClick = new();
    public bool Interactable = true;

    /// <summary>
    /// As it was at the press: a click lock may switch the button off while the click is under way.
    /// </summary>
    internal bool armed;

    /// <summary>Works in any case, also when a player could not press it.</summary>
    public void Click() => OnClick.Raise();

    void IPointerClick.OnPointerClick(PointerEvent e)
    {
        if (armed)
            OnClick.Raise();
    }
}
