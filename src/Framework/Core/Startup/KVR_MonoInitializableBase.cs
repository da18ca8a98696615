namespace Duskline.Framework;

/// <summary>
/// Base of every package manager that takes part in the start-up. Its start work must end in
/// <see cref="InitializeSuccess"/> or <see cref="InitializeFailure"/>; returning alone does not end the step.
/// </summary>
public abstract partial class KVR_MonoInitializableBase : Component, KVR_IInitializable
{
    TaskCompletionSource<bool>? _initializationCompletionSource;
    bool _isInitializationStarted;
    bool _isInitializationCompleted;

    public new virtual string Id => GetType().Name;
    public virtual IReadOnlyList<string> DependsOn => [];
    public virtual bool IsCritical => false;

    public bool IsInitializationStarted => _isInitializationStarted;
    public bool IsInitializationCompleted => _isInitializationCompleted;

    /// <summary>The package's own start work.</summary>
    protected abstract Task InitializeStart(CancellationToken token);

    protected virtual void OnAwake() { }

    protected virtual void OnEnabled() { }

    protected virtual void OnDisabled() { }

    protected virtual void OnApplicationQuitCustom() { }

    protected sealed override void Awake() => OnAwake();

    protected sealed override void OnEnable() => OnEnabled();

    protected sealed override void OnDisable() => OnDisabled();

    protected sealed override void OnQuit() => OnApplicationQuitCustom();

    /// <summary>Runs the step once. Can be called again after the step has ended.</summary>
    public async Task InitializeAsync(CancellationToken token)
    {
        if (_isInitializationStarted && !_isInitializationCompleted)
            throw new InvalidOperationException("Initialization has already been started for this step.");
        if (_isInitializationCompleted)
            PrepareForInitializationRun();

        // Waiters go on later: InitializeSuccess returns before the manager's next step begins.
        var run = new TaskCompletionSource<bool>(TaskCreationOptions.RunContinuationsAsynchronously);
        _initializationCompletionSource = run;
        _isInitializationStarted = true;
        using var registration = token.Register(() => CancelRun(run, token), useSynchronizationContext: true);
        try
        {
            await InitializeStart(token);
            await run.Task;
        }
        catch (OperationCanceledException)
            when (run == _initializationCompletionSource && _isInitializationCompleted)
        {
            // The step had succeeded before it was cancelled.
        }
        catch
        {
            // An abandoned run that ends late must not disturb the one that followed it.
            if (run == _initializationCompletionSource)
            {
                _initializationCompletionSource = null;
                _isInitializationStarted = false;
            }
            throw;
        }
    }

    void CancelRun(TaskCompletionSource<bool> run, CancellationToken token)
    {
        if (run != _initializationCompletionSource || _isInitializationCompleted)
            return;
        _isInitializationStarted = false;
        run.TrySetCanceled(token);
    }

    public void InitializeSuccess()
    {
        if (!_isInitializationStarted)
            throw new InvalidOperationException("Cannot complete initialization that hasn't been started.");
        if (_isInitializationCompleted)
            throw new InvalidOperationException("Initialization has already been completed.");
        _isInitializationCompleted = true;
        _initializationCompletionSource?.TrySetResult(true);
    }

    public void InitializeFailure(Exception? error)
    {
        if (!_isInitializationStarted)
            throw new InvalidOperationException("Cannot fail initialization that hasn't been started.");
        if (_isInitializationCompleted)
            throw new InvalidOperationException(
                "Cannot fail initialization that has already been completed."
            );
        _isInitializationStarted = false;
        _initializationCompletionSource?.TrySetException(error ?? new Exception("Initialization failed"));
    }

    internal void PrepareForInitializationRun()
    {
        _initializationCompletionSource = null;
        _isInitializationStarted = false;
        _isInitializationCompleted = false;
    }

    /// <summary>The manager gives up waiting: the step's own late reports are refused from now on.</summary>
    internal void AbortPendingInitialization(CancellationToken token)
    {
        if (!_isInitializationStarted || _isInitializationCompleted)
            return;
        _isInitializationStarted = false;
        if (token.CanBeCanceled)
            _initializationCompletionSource?.TrySetCanceled(token);
        else
            _initializationCompletionSource?.TrySetCanceled();
    }
}
