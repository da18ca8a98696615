namespace Duskline.Framework;

/// <summary>Running the planned steps: slots, time-outs, cancellation, results.</summary>
public sealed partial class KVR_InitializationManager
{
    static readonly Task never = new TaskCompletionSource().Task;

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
        var id = entry.Id;
        long stepBegin = Clock.GetTimestamp();
        using var over = new CancellationTokenSource();
        try
        {
            UpdateProgress(id, begin);
            _logger.LogStepStarted(id);
            OnStepStarted?.Invoke(id);

            var limit = TimeSpan.FromSeconds(entry.TimeoutSeconds);
            using var timeout = limit > TimeSpan.Zero ? new CancellationTokenSource(limit, Clock) : null;
            using var either = CancellationTokenSource.CreateLinkedTokenSource(
                run,
                timeout?.Token ?? default
            );
            var timeIsUp = timeout is null ? never : Task.Delay(limit, Clock, over.Token);
            var cancelled = new TaskCompletionSource();
            // In the next frame: whoever cancels must not find himself in the middle of a step's end.
            using var registration = run.Register(() => World.Main.Post(_ => cancelled.TrySetResult(), null));

            var instance = _stepInstances[id];
            var work = instance.InitializeAsync(either.Token);
            var first = await Task.WhenAny(work, cancelled.Task, timeIsUp);
            bool stopped = first == work && work.IsCanceled;
            if (run.IsCancellationRequested)
            {
                Abandon(instance, work, run);
                _logger.LogStepCancelled(id, Since(stepBegin));
                Record(KVR_InitResult.Cancelled(id, Since(stepBegin)));
            }
            else if (first == timeIsUp || stopped && timeout is { IsCancellationRequested: true })
            {
                Abandon(instance, work, either.Token);
                _logger.LogStepTimeout(id, Since(stepBegin));
                Record(KVR_InitResult.Timeout(id, Since(stepBegin)));
                if (entry.IsCritical)
                    throw new TimeoutException($"Critical step timed out: {id}");
            }
            else if (stopped)
                throw new InvalidOperationException(
                    $"Step '{id}' threw OperationCanceledException without cancellation request."
                );
            else
            {
                await work;
                _completedSteps.Add(id);
                _logger.LogStepSucceeded(id, Since(stepBegin));
                Record(KVR_InitResult.Success(id, Since(stepBegin)));
            }
        }
        catch (Exception e)
        {
            _logger.LogStepFailed(id, e, Since(stepBegin));
            Record(KVR_InitResult.Failure(id, e, Since(stepBegin)));
            if (!entry.IsCritical)
                return;
            CancelRun();
            throw;
        }
        finally
        {
            over.Cancel();
            UpdateProgress(null, begin);
        }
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
        if (result.IsSuccess)
            OnStepSucceeded?.Invoke(result.Id, result);
        else
            OnStepFailed?.Invoke(result.Id, result);
    }

    void UpdateProgress(string? id, long begin) =>
        _currentProgress = new(_stepInstances.Count, _completedSteps.Count, id, Since(begin));
}
