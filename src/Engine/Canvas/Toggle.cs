/*
 * Keeps one on/off state and shows it through two optional marks; taps and code both go through
 * On, which updates the marks before it raises OnChanged and ignores an unchanged value.
 */
namespace Duskline.Engine;

/// <summary>On or off, changed by a tap.</summary>
public sealed class Toggle : Component, IPointerClick
{
    [Authored, Main]
    bool isOn;

    public bool Interactable = true;

    /// <summary>Shown while it is on.</summary>
    public SceneObject? Mark;

    /// <summary>Shown while it is off.</summary>
    public SceneObject? OffMark;
    public SceneEvent<bool> OnChanged = new();

    public bool On
    {
        get => isOn;
        set
        {
            if (isOn == value)
                return;
            isOn = value;
            Show();
            OnChanged.Raise(isOn);
        }
    }

    /// <summary>
    /// A starting value in isOn hasn't passed the setter, so the marks are matched here, without an
    /// event.
    /// </summary>
    protected internal override void OnEnable() => Show();

    void IPointerClick.OnPointerClick(PointerEvent e)
    {
        if (Interactable)
            On = !isOn;
    }

    void Show()
    {
        if (Mark.Alive())
            Mark.SetActive(isOn);
        if (OffMark.Alive())
            OffMark.SetActive(!isOn);
    }
}
