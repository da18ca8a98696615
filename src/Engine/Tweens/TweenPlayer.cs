namespace Duskline.Engine;

/// <summary>What a <see cref="TweenPlayer"/> changes on its own object.</summary>
public enum TweenKind
{
    Scale,
    MoveLocal,
    Move,
    MoveAnchored,
    Size,
    TurnLocal,
    Turn,
    PunchScale,
    PunchTurn,
    ShakePlace,
    ShakeTurn,
    ShakeScale,

    /// <summary>Of the object's group, image or text.</summary>
    Alpha,
    Colour,
    Fill,
}

/// <summary>A tween written in content. Several on one object can take turns.</summary>
public sealed class TweenPlayer : Component
{
    public TweenKind Kind;

    /// <summary>Where it goes, or how strong it is. Single numbers use the first.</summary>
    public Vector3 To = Vector3.One;
    public Color Color = Color.White;
    public float Duration = 1;
    public float Delay;
    public Ease Ease;
    public int Loops = 1;
    public Loop Loop;
    public bool Relative;
    public bool RealTime;

    /// <summary>Plays by itself when the object is first switched on.</summary>
    public bool AutoPlay = true;
    public SceneEvent OnComplete = new();

    Tween? tween;
    int turn;

    protected internal override void Start()
    {
        if (AutoPlay && tween is null)
            Play();
    }

    protected internal override void OnDestroy() => tween?.Kill();

    /// <summary>Begins, or goes on after a pause.</summary>
    public void Play()
    {
        tween ??= Make();
        tween.Play();
    }

    public void Pause() => tween?.Pause();

    public void Restart()
    {
        tween ??= Make();
        tween.Restart();
    }

    public void Rewind() => tween?.Rewind();

    /// <summary>Reads the fields again and begins anew.</summary>
    public void Recreate()
    {
        tween?.Rewind();
        tween?.Kill();
        tween = Make();
    }

    /// <summary>
    /// Each call plays another player on this object: the first, the second ... then the first again.
    /// </summary>
    public void PlayNext()
    {
        var all = new List<TweenPlayer>();
        Object.GetAll(all);
        all[turn++ % all.Count].Restart();
    }

    Tween Make()
    {
        var made = Choose().Ease(Ease).Delay(Delay).Loops(Loops, Loop).OnComplete(OnComplete.Raise);
        if (Relative)
            made.Relative();
        if (RealTime)
            made.RealTime();
        return made.Link(this);
    }

    Tween Choose() =>
        Kind switch
        {
            TweenKind.Scale => Tween.Scale(Object, To, Duration),
            TweenKind.MoveLocal => Tween.MoveLocal(Object, To, Duration),
            TweenKind.Move => Tween.Move(Object, To, Duration),
            TweenKind.MoveAnchored => Tween.MoveAnchored(Need<Rect>(), To.AsVector2(), Duration),
            TweenKind.Size => Tween.Size(Need<Rect>(), To.AsVector2(), Duration),
            TweenKind.TurnLocal => Tween.TurnLocal(Object, To, Duration),
            TweenKind.Turn => Tween.Turn(Object, To, Duration),
            TweenKind.PunchScale => Tween.PunchScale(Object, To, Duration),
            TweenKind.PunchTurn => Tween.PunchTurn(Object, To, Duration),
            TweenKind.ShakePlace => Tween.ShakePlace(Object, To, Duration),
            TweenKind.ShakeTurn => Tween.ShakeTurn(Object, To, Duration),
            TweenKind.ShakeScale => Tween.ShakeScale(Object, To, Duration),
            TweenKind.Alpha when Get<CanvasGroup>() is { } group => Tween.Alpha(group, To.X, Duration),
            TweenKind.Alpha => Tween.Alpha(Need<Graphic>(), To.X, Duration),
            TweenKind.Colour => Tween.Colour(Need<Graphic>(), Color, Duration),
            TweenKind.Fill => Tween.Fill(Need<Image>(), To.X, Duration),
            _ => throw new InvalidOperationException($"{this}: no tween of kind {Kind}"),
        };

    T Need<T>()
        where T : class =>
        Get<T>()
        ?? throw new InvalidOperationException($"{this}: {Kind} needs a {typeof(T).Name} on the object");
}
