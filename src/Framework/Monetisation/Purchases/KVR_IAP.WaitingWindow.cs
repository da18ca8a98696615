namespace Duskline.Framework;

/// <summary>The small window that says that the store is at work.</summary>
public sealed partial class KVR_IAP
{
    KVR_UIElement? processingUIElement;
    Routine? autoClose;

    bool isWaitingForAnswer;

    /// <summary>Asked for and not yet taken away; it may still be on its way.</summary>
    bool isProcessingWanted;

    void ShowProcessing()
    {
        if (isProcessingWanted || !processingUI.IsAssigned() || Here.Screens is not { } windows)
            return;
        isProcessingWanted = true;
        windows.SpawnPopupWithAssetReference(processingUI, null, Spawned);
    }

    void Spawned(KVR_UIElement window)
    {
        processingUIElement = window;
        if (isProcessingWanted)
            autoClose = Run(CloseAfterTime());
        else
            window.ForceClose();
    }

    IEnumerator<Wait> CloseAfterTime()
    {
        yield return Wait.Seconds(processingUIMaxTime);
        HideProcessing();
        Tell(StillWaitingLocalizationInfo);
    }

    void HideProcessing()
    {
        isWaitingForAnswer = isProcessingWanted = false;
        autoClose?.Stop();
        processingUIElement.OrNull()?.ForceClose();
        processingUIElement = null;
    }
}
