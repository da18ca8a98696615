namespace Duskline.Engine;

/// <summary>
/// Lets a button answer the player: it lightens and glows under the pointer, sinks when pressed, comes back
/// when released, and turns grey while it can't be used. Runs in real time, also while the game is paused.
/// </summary>
public sealed class ButtonFeel : Component, IPointerEnter, IPointerExit, IPointerDown, IPointerUp
{
    const float HoverSeconds = 0.08f,
        PressSeconds = 0.05f,
        ReleaseSeconds = 0.12f,
        HoverLight = 0.12f,
        PressLight = -0.06f;

    /// <summary>
    /// Everything that moves and changes its tone. None = the whole button, which then stays in place.
    /// </summary>
    public Rect? Face;

    /// <summary>The edge below the face; gone while the button can't be used.</summary>
    public Rect? Lip;

    /// <summary>How far the face sinks.</summary>
    public float Sink;

    /// <summary>None = silent.</summary>
    public Clip? PressSound,
        HoverSound;

    /// <summary>For a press that the button refuses.</summary>
    public Clip? LockedSound;

    /// <summary>Looks as if it could not be used, but says why when it is pressed.</summary>
    [State]
    public bool LooksOff;

    /// <summary>Looks as if it could be used: a hint lies over it and passes the press on.</summary>
    [State]
    public bool LooksOn;

    readonly List<Graphic> faces = [],
        lips = [];
    bool over,
        down;
    float hover,
        press,
        sunk;
    Button? button;

    protected internal override void OnEnable()
    {
        button = Get<Button>();
        (over, down, hover, press) = (false, false, 0, 0);
        Show();
    }

    void IPointerEnter.OnPointerEnter(PointerEvent e)
    {
        over = true;
        if (CanPress)
            World.System<CanvasSystem>().PlayHover(HoverSound);
    }

    void IPointerExit.OnPointerExit(PointerEvent e) => over = false;

    void IPointerDown.OnPointerDown(PointerEvent e)
    {
        down = CanPress && e.Answers;
        if (e.Answers)
            World.System<CanvasSystem>().Play(down ? PressSound : LockedSound);
    }

    void IPointerUp.OnPointerUp(PointerEvent e) => down = false;

    /// <summary>Held down by its key.</summary>
    internal bool ByKey
    {
        set
        {
            if (value && !down)
                World.System<CanvasSystem>().Play(CanPress ? PressSound : LockedSound);
            if (value || down && byKey)
                down = value && CanPress;
            byKey = value;
        }
    }

    bool byKey;

    bool CanPress => !button.Alive() || button.Interactable;

    bool IsOff => LooksOff || !CanPress && !LooksOn;

    protected internal override void LateUpdate()
    {
        float seconds = Clock.UnscaledDelta,
            wantedHover = over && CanPress ? 1 : 0,
            wantedPress = down ? 1 : 0;
        if (hover == wantedHover && press == wantedPress && shownOff == IsOff)
            return;
        hover = Maths.MoveTowards(hover, wantedHover, seconds / HoverSeconds);
        press = Maths.MoveTowards(press, wantedPress, seconds / (down ? PressSeconds : ReleaseSeconds));
        Show();
    }

    bool shownOff;

    void Show()
    {
        shownOff = IsOff;
        faces.Clear();
        lips.Clear();
        (Face.Alive() ? Face.Object : Object).GetAllInChildren(faces);
        if (Lip.Alive())
            Lip.Object.GetAllInChildren(lips);
        foreach (var graphic in faces)
            graphic.tone = new(
                HoverLight * Ease(hover) + PressLight * Ease(press),
                Ease(hover),
                shownOff,
                false
            );
        foreach (var graphic in lips)
            graphic.tone = new(0, Ease(hover), false, shownOff);
        if (!Face.Alive())
            return;
        float sink = Sink * Ease(press);
        Face.At -= new Vector2(0, sink - sunk);
        sunk = sink;
    }

    /// <summary>Out-quad.</summary>
    static float Ease(float share) => share * (2 - share);
}
