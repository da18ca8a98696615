namespace Duskline.Engine;

/// <summary>Raises plain C# events: a listener that throws is logged, the others and the caller go on.</summary>
/// <remarks>
/// For events, not for callbacks that somebody waits for: whoever hands one over may need to see its error.
/// </remarks>
public static class Raising
{
    public static void Raise(this Action? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            try
            {
                listener();
            }
            catch (Exception error)
            {
                World.Report(error, listener.Target);
            }
    }

    public static void Raise<T>(this Action<T>? listeners, T value)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            try
            {
                listener(value);
            }
            catch (Exception error)
            {
                World.Report(error, listener.Target);
            }
    }

    public static void Raise<T1, T2>(this Action<T1, T2>? listeners, T1 first, T2 second)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            try
            {
                listener(first, second);
            }
            catch (Exception error)
            {
                World.Report(error, listener.Target);
            }
    }

    /// <summary>
    /// For delegates with a type of their own and for more values. Makes an object at each call: not for what
    /// is raised in every frame.
    /// </summary>
    public static void RaiseEach<T>(this T? listeners, Action<T> call)
        where T : Delegate
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            try
            {
                call(listener);
            }
            catch (Exception error)
            {
                World.Report(error, listener.Target);
            }
    }
}
