namespace Duskline.Framework;

public static partial class PlayerPrefsKVR
{
    /// <summary>Whatever a provider reports, the caller hears one start and one end.</summary>
    public sealed class CloudOperationCallbacks(Action? onStart, Action? onComplete, Action<string>? onFailed)
    {
        readonly TaskCompletionSource ended = new();
        int _startCalled;
        int _terminalCalled;

        /// <summary>Done once the caller has heard how it ended.</summary>
        public Task Ended => ended.Task;

        public void Start()
        {
            if (Interlocked.Exchange(ref _startCalled, 1) == 0)
                onStart?.Invoke();
        }

        public void Complete()
        {
            if (Interlocked.Exchange(ref _terminalCalled, 1) == 0)
                End(onComplete);
        }

        public void Fail(string error)
        {
            if (Interlocked.Exchange(ref _terminalCalled, 1) == 0)
                End(() => onFailed?.Invoke(error));
        }

        void End(Action? tell)
        {
            try
            {
                tell?.Invoke();
            }
            finally
            {
                ended.SetResult();
            }
        }
    }
}
