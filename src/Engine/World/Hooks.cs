using System.Reflection;

namespace Duskline.Engine;

/// <summary>
/// Finds and runs the static methods marked with <see cref="LoadHookAttribute"/> and <see
/// cref="OnResetAttribute"/>.
/// </summary>
static class Hooks
{
    const BindingFlags Static =
        BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly Lazy<List<(When When, Action Call)>> loadHooks = new(() =>
        [
            .. from method in Methods()
            let hook = method.GetCustomAttribute<LoadHookAttribute>()
            where hook is not null
            select (hook.When, method.CreateDelegate<Action>()),
        ]);

    static readonly Lazy<List<Action>> resets = new(() =>
        [
            .. from method in Methods()
            where method.IsDefined(typeof(OnResetAttribute))
            select method.CreateDelegate<Action>(),
        ]);

    public static void Run(When when)
    {
        foreach (var hook in loadHooks.Value)
            if (hook.When == when)
                Guarded(hook.Call);
    }

    public static void ResetStatics()
    {
        foreach (var reset in resets.Value)
            Guarded(reset);
    }

    static void Guarded(Action call)
    {
        try
        {
            call();
        }
        catch (Exception error)
        {
            Log.Exception(error, call.Method.DeclaringType);
        }
    }

    static IEnumerable<MethodInfo> Methods() =>
        from assembly in Types.Assemblies
        from type in assembly.GetTypes()
        where !type.ContainsGenericParameters
        from method in type.GetMethods(Static)
        where method.GetParameters().Length == 0 && method.ReturnType == typeof(void)
        select method;
}
