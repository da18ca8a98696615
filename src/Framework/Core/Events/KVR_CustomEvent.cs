namespace Duskline.Framework;

/// <summary>A list of reactions that run at once or after a wait of their own.</summary>
public sealed class KVR_CustomEvent : Component
{
    public List<CustomEventParameters> _customEventParameters = [];
    [State] public bool WaitUntilFinished;

    public void Raise() => RaiseAll(default);

    public void Raise(float value) => RaiseAll(new() { Float = value });

    public void Raise(bool value) => RaiseAll(new() { Bool = value });

    public void Raise(int value) => RaiseAll(new() { Int = value });

    public void Raise(string value) => RaiseAll(new() { String = value });

    public void Raise(SceneObject? value) => RaiseAll(new() { SceneObject = value });

    public void Raise(object? value) => RaiseAll(new() { Custom = value });

    public void SetWaitUntilFinish(bool finished) => WaitUntilFinished = finished;

    public void OnPrint(string text) => Log.Info(text, this);

    void RaiseAll(EventValue value)
    {
        if (!IsActiveAndEnabled)
            return;
        foreach (var entry in _customEventParameters)
            if (entry.EventType == EventOptions.None)
                entry.Fire(value, this);
            else
                Run(FireLater(entry, value));
    }

    IEnumerator<Wait> FireLater(CustomEventParameters entry, EventValue value)
    {
        entry.Started = true;
        switch (entry.EventType)
        {
            case EventOptions.WaitForSecondRealtime:
                yield return Wait.RealSeconds(entry.delay);
                break;
            case EventOptions.WaitForSecond:
                yield return Wait.Seconds(entry.delay);
                break;
            case EventOptions.WaitForEndOfFrame:
                yield return Wait.EndOfFrame;
                break;
            case EventOptions.WaitUntil:
                yield return Wait.Until(() => WaitUntilFinished);
                WaitUntilFinished = false;
                break;
        }
        for (int frame = 0; frame < entry.WaitFrames; frame++)
            yield return Wait.Frame;
        if (entry.EventType == EventOptions.RandomDelay)
            yield return Wait.Seconds(World.Random.Range(entry.RandomDelayTime.X, entry.RandomDelayTime.Y));
        entry.Fire(value, this);
    }
}

/// <summary>What a raise was given; the rest stays empty.</summary>
readonly record struct EventValue(
    int Int,
    float Float,
    string? String,
    SceneObject? SceneObject,
    bool Bool,
    object? Custom
);

/// <summary>What an event waits for before it goes on.</summary>
public enum EventOptions
{
    None,
    WaitForSecondRealtime,
    WaitForSecond,
    WaitForFrames,
    RandomDelay,
    WaitForEndOfFrame,
    WaitUntil,
}
