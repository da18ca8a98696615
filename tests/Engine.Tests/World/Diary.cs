namespace Duskline.Engine.Tests;

/// <summary>What happened in a game, in order; each test reads its own part.</summary>
static class Diary
{
    static readonly List<string> entries = [];

    public static void Write(string entry) => entries.Add(entry);

    /// <summary>Everything since the last reading.</summary>
    public static string Read()
    {
        string all = string.Join(' ', entries);
        entries.Clear();
        return all;
    }

    [OnReset]
    static void Reset() => entries.Clear();
}

/// <summary>Notes all of its callbacks under its object's name.</summary>
class Noting : Component
{
    /// <summary>Does something in the middle of a callback.</summary>
    [State]
    public Action<string>? During;

    protected internal override void Awake() => Note("awake");

    protected internal override void OnEnable() => Note("enable");

    protected internal override void Start() => Note("start");

    protected internal override void Update() => Note("update");

    protected internal override void LateUpdate() => Note("late");

    protected internal override void OnDisable() => Note("disable");

    protected internal override void OnDestroy() => Note("destroy");

    protected internal override void OnFocus(bool focused) => Note($"focus={focused}");

    protected internal override void OnPause(bool paused) => Note($"pause={paused}");

    protected internal override void OnQuit() => Note("quit");

    void Note(string what)
    {
        Diary.Write($"{Object.Name}.{what}");
        During?.Invoke(what);
    }
}

[Order(-5)]
sealed class EarlyNoting : Noting;

/// <summary>Has no callbacks: a home for routines and timed calls.</summary>
sealed class Quiet : Component;
