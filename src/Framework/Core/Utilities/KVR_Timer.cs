namespace quillmoor.bridge.runtime;

/// <summary>A countdown in whole seconds of game time. It stands still while the game is paused.</summary>
public sealed class KVR_Timer
{
    public float remainingTime;
    public bool isTimerRunning;
    Routine? timerCoroutine;

    /// <summary>Begins anew when it is running already; the former call-back is dropped.</summary>
    public void StartTimer(float time, Action? onComplete)
    {
        StopTimer();
        isTimerRunning = true;
        timerCoroutine = World.Host.Run(Countdown(time, onComplete));
    }

    public void StopTimer()
    {
        if (!isTimerRunning)
            return;
        timerCoroutine?.Stop();
        timerCoroutine = null;
        isTimerRunning = false;
    }

    IEnumerator<Wait> Countdown(float time, Action? onComplete)
    {
        remainingTime = time;
        while (remainingTime > 0)
        {
            yield return Wait.Seconds(1);
            remainingTime--;
        }
        if (!isTimerRunning)
            yield break;
        var ended = timerCoroutine;
        onComplete.Raise();
        // The call-back may have started the next countdown: that one must go on.
        if (timerCoroutine == ended)
            StopTimer();
    }
}
