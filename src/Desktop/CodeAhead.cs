using System.Reflection;
using System.Runtime.CompilerServices;

namespace Duskline.Desktop;

/// <summary>
/// Compiles the game's code on a thread of its own while the menu stands, or the first shot and the first hit would
/// wait for the compiler. Downloads bring compiled code, so there is hardly anything to do.
/// </summary>
static class CodeAhead
{
    const BindingFlags Own =
        BindingFlags.DeclaredOnly
        | BindingFlags.Instance
        | BindingFlags.Static
        | BindingFlags.Public
        | BindingFlags.NonPublic;

    public static void Begin() =>
        new Thread(Compile) { IsBackground = true, Priority = ThreadPriority.BelowNormal }.Start();

    static void Compile()
    {
        foreach (var part in AppDomain.CurrentDomain.GetAssemblies())
            if (part.GetName().Name is { } name && (name.StartsWith("Duskline") || name == "Jitter2"))
                foreach (var type in part.GetTypes())
                    if (!type.ContainsGenericParameters)
                        Compile(type);
    }

    static void Compile(Type type)
    {
        foreach (var member in type.GetMembers(Own))
            if (member is MethodBase { IsAbstract: false, ContainsGenericParameters: false } method)
                try
                {
                    RuntimeHelpers.PrepareMethod(method.MethodHandle);
                }
                catch (Exception) { } // not every method can be; play will tell if it matters
    }
}
