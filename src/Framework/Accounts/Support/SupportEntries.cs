namespace quillmoor.support.runtime;

/// <summary>Shows the ways to us that lead somewhere: no mail server, no "Write to us".</summary>
public sealed class SupportEntries : Component
{
    /// <summary>Around both.</summary>
    public SceneObject? foot;
    public SceneObject? writeToUs;
    public SceneObject? otherGames;

    protected override void OnEnable()
    {
        bool canWrite = SupportMailConfig.Instance is { CanSend: true };
        bool hasGames = KVR_SupportConfig.Instance?.GetGames().Count > 0;
        if (writeToUs.Alive())
            writeToUs.SetActive(canWrite);
        if (otherGames.Alive())
            otherGames.SetActive(hasGames);
        if (foot.Alive())
            foot.SetActive(canWrite || hasGames);
    }
}
