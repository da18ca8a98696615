namespace Duskline.Engine;

/// <summary>
/// Raises plain C# events and calls back who asked for it: one that throws is logged, the others and the caller go on.
/// </summary>
/// <remarks>
/// Only where the caller needs the error a callback is called plainly: a purchase whose goods fail must stay open, and
/// what is stored together is taken back together.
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

    /// <summary>Asks whoever gave the question along; what to think of one that throws, the caller says.</summary>
    public static bool Ask(this Func<bool> question, bool otherwise)
    {
        try
        {
            return question();
        }
        catch (Exception error)
        {
            World.Report(error, question.Target);
            return otherwise;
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
