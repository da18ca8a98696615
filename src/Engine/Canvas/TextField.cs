namespace Duskline.Engine;

/// <summary>A line, or a few, that the player types. It listens to the keys while it has the caret.</summary>
public sealed class TextField : Component, IPointerDown
{
    const float BlinkSeconds = 0.55f;

    /// <summary>Shows what was typed.</summary>
    public Text Label = null!;

    /// <summary>Shown while nothing is typed.</summary>
    public SceneObject? Hint;

    /// <summary>A thin upright rectangle.</summary>
    public Rect? Caret;
    public int MaxLength = 200;

    /// <summary>Enter makes a new line in place of ending the input.</summary>
    public bool ManyLines;
    public bool Interactable = true;

    /// <summary>With the whole text, after every change.</summary>
    public SceneEvent<string> OnChanged = new();

    /// <summary>The player pressed Enter or went elsewhere.</summary>
    public SceneEvent<string> OnDone = new();

    int caret;
    float blink;

    /// <summary>The keys go here.</summary>
    public bool IsFocused => World.System<InputSystem>().Typist == this;

    public string Value
    {
        get => Label.Text;
        set
        {
            value = value.Length > MaxLength ? value[..MaxLength] : value;
            caret = Math.Min(caret, value.Length);
            if (value == Label.Text)
                return;
            Label.Text = value;
            Show();
            OnChanged.Raise(value);
        }
    }

    protected internal override void Start()
    {
        Label.Plain = true;
        Show();
    }

    protected internal override void OnDisable() => Leave();

    void IPointerDown.OnPointerDown(PointerEvent e)
    {
        if (!Interactable || !e.Answers)
            return;
        Focus();
        caret = Label.CharacterAt(e.Position, e.Camera);
    }

    public void Focus()
    {
        var input = World.System<InputSystem>();
        if (input.Typist == this)
            return;
        if (input.Typist.Alive())
            input.Typist.Leave();
        input.Typist = this;
        caret = Value.Length;
        Show();
    }

    /// <summary>Gives the keys back.</summary>
    public void Leave()
    {
        if (!IsFocused)
            return;
        World.System<InputSystem>().Typist = null;
        Show();
        OnDone.Raise(Value);
    }

    protected internal override void Update()
    {
        if (!IsFocused)
            return;
        var input = World.System<InputSystem>();
        foreach (char letter in input.Typed)
            Insert(letter);
        if (input.Repeats(Key.Backspace) && caret > 0)
            Remove(caret - 1);
        if (input.Repeats(Key.Delete) && caret < Value.Length)
            Remove(caret);
        if (input.Repeats(Key.Left))
            caret = Math.Max(0, caret - 1);
        if (input.Repeats(Key.Right))
            caret = Math.Min(Value.Length, caret + 1);
        if (Keys.Pressed(Key.Home))
            caret = 0;
        if (Keys.Pressed(Key.End))
            caret = Value.Length;
        if (Keys.Pressed(Key.Escape) || Keys.Pressed(Key.Enter) && !ManyLines)
        {
            // Or the same press would close the window, or send it off.
            input.pressed.Remove(Key.Escape);
            input.pressed.Remove(Key.Enter);
            Leave();
        }
        else if (Keys.Pressed(Key.Enter))
            Insert('\n');
    }

    protected internal override void LateUpdate()
    {
        if (!IsFocused || !Caret.Alive())
            return;
        blink = (blink + Clock.UnscaledDelta) % (2 * BlinkSeconds);
        Caret.Object.SetActive(blink < BlinkSeconds);
        Caret.Object.Position = Label.Object.ToWorld(new(Label.PlaceOf(caret), 0));
    }

    void Insert(char letter)
    {
        if (Value.Length >= MaxLength || char.IsControl(letter) && letter != '\n')
            return;
        blink = 0;
        int at = caret++;
        Value = Value.Insert(at, letter.ToString());
    }

    void Remove(int at)
    {
        blink = 0;
        string left = Value.Remove(at, 1);
        caret = at;
        Value = left;
    }

    void Show()
    {
        if (Hint.Alive())
            Hint.SetActive(Value.Length == 0 && !IsFocused);
        if (Caret.Alive())
            Caret.Object.SetActive(IsFocused);
    }
}
