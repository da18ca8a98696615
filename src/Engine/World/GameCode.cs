using System.Reflection;

namespace Duskline.Engine;

/// <summary>The engine and every assembly built on it: where classes named by content and hooks are looked for.</summary>
static class GameCode
{
    static readonly Lazy<Assembly[]> assemblies = new(Collect);

    public static IReadOnlyList<Assembly> Assemblies => assemblies.Value;

    static Assembly[] Collect()
    {
        var engine = typeof(GameCode).Assembly;
        var found = new List<Assembly> { engine };
        var seen = new HashSet<string> { engine.GetName().Name! };
        // The program refers to all of its rooms, but loads them only when first used.
        var open = new Queue<Assembly>(AppDomain.CurrentDomain.GetAssemblies());
        while (open.TryDequeue(out var assembly))
        {
            if (!IsOurs(assembly.GetName()) || !seen.Add(assembly.GetName().Name!))
                continue;
            found.Add(assembly);
            foreach (var name in assembly.GetReferencedAssemblies())
                if (IsOurs(name))
                    open.Enqueue(Assembly.Load(name));
        }
        return [.. found];
    }

    static bool IsOurs(AssemblyName name) => name.Name!.StartsWith("Duskline", StringComparison.Ordinal);
}
