namespace Duskline.Engine;

/// <summary>Changes nothing; calls when its time is over.</summary>
sealed class CallTween(float duration, Action call) : Tween(null, duration)
{
    private protected override void ReadStart() { }

    private protected override void Show(double seconds, long run) { }

    private protected override void OnCompleted() => Tell(call);
}
