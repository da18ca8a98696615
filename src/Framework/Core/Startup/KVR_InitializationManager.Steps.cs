namespace Duskline.Framework;

/// <summary>Running the planned steps: slots, time-outs, cancellation, results.</summary>
public sealed partial class KVR_InitializationManager
{
    async Task Execute(List<KVR_StepEntry> plan, int slots, long begin, CancellationToken run)
    {
        var started = new List<Task>();
        var running = new List<Task>();
        try
        {
            foreach (var entry in plan)
            {
                while (running.Count >= slots)
                    running.Remove(await Task.WhenAny(running));
                run.ThrowIfCancellationRequested();
                var step = RunStep(entry, begin, run);
                started.Add(step);
                running.Add(step);
            }
        }
        catch (OperationCanceledException)
        {
            // A critical step's error counts for more than the cancellation that it caused.
            await Task.WhenAll(started);
            throw;
        }
        await Task.WhenAll(started);
    }

    /// <summary>Ends well in all cases but one: a critical step failed.</summary>
    async Task RunStep(KVR_StepEntry entry, long begin, CancellationToken run)
    {
        long stepBegin = Clock.GetTimestamp();
        try
        {
            UpdateProgress(entry.Id, begin);
            _logger.LogStepStarted(entry.Id);
            OnStepStarted.Raise(entry.Id);
            await Follow(entry, stepBegin, run);
        }
        catch (Exception e)
        {
            Record(KVR_InitResult.Failure(entry.Id, e, Since(stepBegin)));
            if (!entry.IsCritical)
                return;
            CancelRun();
            throw;
        }
        finally
        {
            UpdateProgress(null, begin);
        }
    }

    /// <summary>Waits for the step's end, its time limit or the end of the whole run.</summary>
    async Task Follow(KVR_StepEntry entry, long stepBegin, CancellationToken run)
    {
        var id = entry.Id;
        using var timeout = new CancellationTokenSource();
        using var stop = CancellationTokenSource.CreateLinkedTokenSource(run, timeout.Token);
        var stopped = new TaskCompletionSource();
        // In the next frame: whoever cancels must not find himself in the middle of a step's end.
        using var registration = stop.Token.Register(() => World.Main.Post(() => stopped.TrySetResult()));

        var instance = _stepInstances[id];
        var work = instance.InitializeAsync(stop.Token);
        var patience = entry.TimeoutSeconds > 0 ? Run(CancelLate(timeout, entry.TimeoutSeconds)) : null;
        bool isAtWork = await Task.WhenAny(work, stopped.Task) != work;
        patience?.Stop();
        if (run.IsCancellationRequested)
        {
            Abandon(instance, work, run);
            Record(KVR_InitResult.Cancelled(id, Since(stepBegin)));
        }
        else if (isAtWork || work.IsCanceled && timeout.IsCancellationRequested)
        {
            Abandon(instance, work, stop.Token);
            Record(KVR_InitResult.Timeout(id, Since(stepBegin)));
            if (entry.IsCritical)
                throw new TimeoutException($"Critical step timed out: {id}");
        }
        else if (work.IsCanceled)
            throw new InvalidOperationException(
                $"Step '{id}' threw OperationCanceledException without cancellation request."
            );
        else
        {
            await work;
            _completedSteps.Add(id);
            Record(KVR_InitResult.Success(id, Since(stepBegin)));
        }
    }

    /// <summary>
    /// Real time, except that a long frame counts for a short one: while the whole game stood still, because the
    /// disk was busy or the machine slept, so did the step.
    /// </summary>
    IEnumerator<Wait> CancelLate(CancellationTokenSource step, int seconds)
    {
        const float MostOfFrame = 0.1f;
        for (float passed = 0; passed < seconds; passed += Math.Min(Clock.UnscaledDelta, MostOfFrame))
            yield return Wait.Frame;
        step.Cancel();
    }

    /// <summary>The manager waits no longer; the step's own code may still be at work.</summary>
    static void Abandon(KVR_IInitializable instance, Task work, CancellationToken token)
    {
        (instance as KVR_MonoInitializableBase).OrNull()?.AbortPendingInitialization(token);
        work.ContinueWith(static late => late.Exception, TaskContinuationOptions.OnlyOnFaulted);
    }

    void Record(KVR_InitResult result)
    {
        _results.Add(result);
        Report(result);
        if (result.IsSuccess)
            OnStepSucceeded.Raise(result.Id, result);
        else
            OnStepFailed.Raise(result.Id, result);
    }

    void Report(KVR_InitResult result)
    {
        var (id, took) = (result.Id, result.DurationMs);
        switch (result.Status)
        {
            case KVR_InitStatus.Succeeded:
                _logger.LogStepSucceeded(id, took);
                break;
            case KVR_InitStatus.Timeout:
                _logger.LogStepTimeout(id, took);
                break;
            case KVR_InitStatus.Cancelled:
                _logger.LogStepCancelled(id, took);
                break;
            default:
                _logger.LogStepFailed(id, result.Exception, took);
                break;
        }
    }

    void UpdateProgress(string? id, long begin) =>
        _currentProgress = new(_stepInstances.Count, _completedSteps.Count, id, Since(begin));
}
