namespace Duskline.Framework;

/// <summary>
/// The same movements as routines, for an object that runs them itself. They follow the game's time and last
/// one second at speed 1.
/// </summary>
public static partial class KVR_UIAnimationHelper
{
    public static IEnumerator<Wait> ZoomIn(Rect rect, float Speed, Action? OnEnd) =>
        Play(Speed, done => rect.Object.LocalScale = new(done), OnEnd);

    public static IEnumerator<Wait> ZoomOut(Rect rect, float Speed, Action? OnEnd) =>
        Play(Speed, done => rect.Object.LocalScale = new(1 - done), OnEnd);

    /// <summary>Answers to taps from its first moment on.</summary>
    public static IEnumerator<Wait> FadeIn(CanvasGroup group, float Speed, Action? OnEnd) =>
        Play(
            Speed,
            done => group.Alpha = done,
            OnEnd,
            () => (group.Blocks, group.Interactable) = (true, true)
        );

    public static IEnumerator<Wait> FadeOut(CanvasGroup group, float Speed, Action? OnEnd) =>
        Play(
            Speed,
            done => group.Alpha = 1 - done,
            OnEnd,
            () => (group.Blocks, group.Interactable) = (false, false)
        );

    public static IEnumerator<Wait> SlideIn(Rect rect, Direction Direction, float Speed, Action? OnEnd) =>
        Play(Speed, done => rect.At = -WayOut(Direction) * (1 - done), OnEnd);

    /// <summary>Stays outside the screen.</summary>
    public static IEnumerator<Wait> SlideOut(Rect rect, Direction Direction, float Speed, Action? OnEnd) =>
        Play(Speed, done => rect.At = WayOut(Direction) * done, OnEnd);

    static IEnumerator<Wait> Play(float speed, Action<float> show, Action? onEnd, Action? begin = null)
    {
        begin.Raise();
        for (var done = 0f; done < 1; done += World.Clock.Delta * speed)
        {
            show(Math.Max(0, done));
            yield return Wait.Frame;
        }
        show(1);
        onEnd.Raise();
    }
}
