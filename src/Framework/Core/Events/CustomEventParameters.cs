namespace Duskline.Framework;

/// <summary>
/// One reaction of a <see cref="KVR_CustomEvent"/>: what it waits for and which value it takes.
/// </summary>
public sealed class CustomEventParameters
{
    public enum EventParameterType
    {
        None,
        Int,
        Float,
        String,
        SceneObject,
        Bool,
        Custom,
    }

    [State] public bool Started;
    [State] public bool Completed;
    public EventOptions EventType;

    /// <summary>Seconds, for the two waits that count them.</summary>
    public float delay;

    /// <summary>Added to every wait but "None".</summary>
    public int WaitFrames;

    /// <summary>Shortest and longest wait in seconds.</summary>
    public Vector2 RandomDelayTime = new(0, 1);
    public bool DebugLog;
    public EventParameterType _EventParameterType;
    public SceneEvent OnInitialized = new();
    public SceneEvent<float> OnInitializedFloat = new();
    public SceneEvent<bool> OnInitializedBool = new();
    public SceneEvent<int> OnInitializedInt = new();
    public SceneEvent<string> OnInitializedString = new();
    public SceneEvent<SceneObject?> OnInitializedSceneObject = new();
    public SceneEvent<object?> OnInitializedObject = new();

    public Color CompletedColor => StateColour.Of(Started, Completed);

    internal void Fire(EventValue value, KVR_CustomEvent by)
    {
        Started = true;
        if (DebugLog)
            Log.Info($"Custom Event Invoked by{by.Object.Name}{Describe(value)}", by);
        switch (_EventParameterType)
        {
            case EventParameterType.None:
                OnInitialized.Raise();
                break;
            case EventParameterType.Int:
                OnInitializedInt.Raise(value.Int);
                break;
            case EventParameterType.Float:
                OnInitializedFloat.Raise(value.Float);
                break;
            case EventParameterType.String:
                OnInitializedString.Raise(value.String ?? "");
                break;
            case EventParameterType.SceneObject:
                OnInitializedSceneObject.Raise(value.SceneObject);
                break;
            case EventParameterType.Bool:
                OnInitializedBool.Raise(value.Bool);
                break;
            case EventParameterType.Custom:
                OnInitializedObject.Raise(value.Custom);
                break;
        }
        Completed = true;
    }

    string Describe(EventValue value) =>
        _EventParameterType switch
        {
            EventParameterType.None => "",
            EventParameterType.Int => $" with value {value.Int}",
            EventParameterType.Float => $" with value {value.Float}",
            EventParameterType.String => $" with value {value.String}",
            EventParameterType.SceneObject => $" with value {value.SceneObject}",
            EventParameterType.Bool => $" with value {value.Bool}",
            _ => $" with value {value.Custom}",
        };
}

/// <summary>The colour that shows how far an event is.</summary>
static class StateColour
{
    /// <summary>White before, yellow while, green after.</summary>
    public static Color Of(bool started, bool completed) =>
        completed ? new(0, 1, 0, 1)
        : started ? new(1, 0.92156863f, 0.015686275f, 1)
        : new(1, 1, 1, 1);
}
