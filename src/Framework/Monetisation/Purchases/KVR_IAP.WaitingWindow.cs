namespace Duskline.Framework;

/// <summary>The small window that says that the store is at work.</summary>
public sealed partial class KVR_IAP
{
    readonly SwitchedWindow waitingWindow = new();
    Routine? autoClose;

    bool isWaitingForAnswer;

    void ShowProcessing()
    {
        if (waitingWindow.Show(processingUI))
            autoClose = Run(CloseAfterTime());
    }

    IEnumerator<Wait> CloseAfterTime()
    {
        yield return Wait.Seconds(processingUIMaxTime);
        HideProcessing();
        Tell(StillWaitingLocalizationInfo);
    }

    void HideProcessing()
    {
        isWaitingForAnswer = false;
        autoClose?.Stop();
        waitingWindow.Hide();
    }
}
