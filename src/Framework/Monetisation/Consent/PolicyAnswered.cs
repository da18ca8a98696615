namespace Duskline.Framework;

/// <summary>
/// Lets the player past the start screen, once: when he has answered, or when the start-up turns out to end
/// without a question. Later answers, from the settings, must not begin the game again.
/// </summary>
public sealed class PolicyAnswered : Component
{
    public SceneEvent OnAnswered = new();
    bool isAnswered;

    /// <summary>For the scene, which hears of the player's answers.</summary>
    public void Answer()
    {
        if (isAnswered)
            return;
        isAnswered = true;
        OnAnswered.Raise();
    }

    protected override void OnEnable()
    {
        KVR_DataUsage.Settled += Answer;
        KVR_Bootstrapper.OnAllPackagesInitializedSuccessfully += Answer;
        KVR_Bootstrapper.OnInitializationFailedEvent += Fail;
    }

    protected override void OnDisable()
    {
        KVR_DataUsage.Settled -= Answer;
        KVR_Bootstrapper.OnAllPackagesInitializedSuccessfully -= Answer;
        KVR_Bootstrapper.OnInitializationFailedEvent -= Fail;
    }

    void Fail(Exception error) => Answer();
}
