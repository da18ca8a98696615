namespace Duskline.Framework;

public static partial class PlayerPrefsKVR
{
    /// <summary>Whatever a provider reports, the caller hears one start and one end.</summary>
    public sealed class CloudOperationCallbacks(Action? onStart, Action? onComplete, Action<string>? onFailed)
    {
        int _startCalled;
        int _terminalCalled;

        public void Start()
        {
            if (Interlocked.Exchange(ref _startCalled, 1) == 0)
                onStart?.Invoke();
        }

        public void Complete()
        {
            if (Interlocked.Exchange(ref _terminalCalled, 1) == 0)
                onComplete?.Invoke();
        }

        public void Fail(string error)
        {
            if (Interlocked.Exchange(ref _terminalCalled, 1) == 0)
                onFailed?.Invoke(error);
        }
    }
}
