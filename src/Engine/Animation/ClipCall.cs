using System.Globalization;
using System.Reflection;

namespace Duskline.Engine;

/// <summary>Calls the operation that a clip event names, on whichever component has it.</summary>
sealed class ClipCall
{
    const BindingFlags Anywhere = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    // Found by reflection once for each class; classes stay the same as long as the program runs.
    static readonly Dictionary<(Type, string, string?), ClipCall?> known = [];
    readonly AuthoredCall<bool> call;
    readonly object? constant;

    ClipCall(AuthoredCall<bool> call, object? constant) => (this.call, this.constant) = (call, constant);

    /// <summary>
    /// On the object itself, then on its parents. False if nothing there has the operation.
    /// </summary>
    public static bool Raise(SceneObject at, in ClipEvent clipEvent)
    {
        for (var o = at; o.Alive(); o = o.parent)
        {
            foreach (var component in o.components)
            {
                if (!component.Alive() || Find(component.GetType(), clipEvent) is not { } found)
                    continue;
                found.call(component, found.constant, false);
                return true;
            }
        }
        return false;
    }

    /// <summary>Some component on the object or above it has the operation.</summary>
    public static bool Exists(SceneObject at, in ClipEvent clipEvent)
    {
        for (var o = at; o.Alive(); o = o.parent)
            foreach (var component in o.components)
                if (Find(component.GetType(), clipEvent) is not null)
                    return true;
        return false;
    }

    static ClipCall? Find(Type type, in ClipEvent e)
    {
        var key = (type, e.Operation, e.Constant);
        if (!known.TryGetValue(key, out var found))
            known[key] = found = Make(type, e.Operation, e.Constant);
        return found;
    }

    static ClipCall? Make(Type type, string operation, string? constant)
    {
        for (var at = type; at is not null && at != typeof(Component); at = at.BaseType)
            foreach (var method in at.GetMethods(Anywhere | BindingFlags.DeclaredOnly))
            {
                var parameters = method.GetParameters();
                if (method.Name != operation || parameters.Length != (constant is null ? 0 : 1))
                    continue;
                var value = constant is null ? null : Read(constant, parameters[0].ParameterType);
                if (SceneEventBase.Compile(method, typeof(bool), false) is AuthoredCall<bool> call)
                    return new(call, value);
            }
        return null;
    }

    static object Read(string constant, Type type) =>
        type.IsEnum
            ? Enum.Parse(type, constant, true)
            : System.Convert.ChangeType(constant, type, CultureInfo.InvariantCulture);
}
