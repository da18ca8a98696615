namespace Duskline.Framework;

/// <summary>Named reactions for animation events that carry a text.</summary>
public sealed class KVR_AnimEvent : Component
{
    public List<KVR_AnimEventData> AnimEvents = [];

    /// <summary>Starts every reaction of this name, each with its own delay.</summary>
    public void Raise(string name)
    {
        foreach (var entry in AnimEvents)
            if (entry.EventName == name)
                Run(Fire(entry));
    }

    static IEnumerator<Wait> Fire(KVR_AnimEventData entry)
    {
        entry.Started = true;
        if (entry.Delay > 0)
            yield return Wait.Seconds(entry.Delay);
        entry.OnInitialized.Raise();
        entry.Completed = true;
    }
}

/// <summary>What a clip's event of this name sets off, and how much later.</summary>
public sealed class KVR_AnimEventData
{
    public string EventName = "";
    public float Delay;
    [State] public bool Started;
    [State] public bool Completed;
    public SceneEvent OnInitialized = new();

    public Color CompletedColor => StateColour.Of(Started, Completed);
}
