using System.Reflection;

namespace Duskline.Engine;

/// <summary>Classes and their fields by name, for content, the start-up profile and remote values.</summary>
public static class Types
{
    const BindingFlags Declared =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly Lazy<Assembly[]> assemblies = new(FindAssemblies);

    static readonly Lazy<ILookup<string, Type>> byShortName = new(() =>
        Assemblies
            .SelectMany(assembly => assembly.GetTypes())
            .Where(type => type.IsClass && !type.IsAbstract && !type.ContainsGenericParameters)
            .ToLookup(type => type.Name)
    );

    /// <summary>
    /// The engine and everything that is built on it: where classes named by content are looked for.
    /// </summary>
    public static IReadOnlyList<Assembly> Assemblies => assemblies.Value;

    /// <summary>By full name, also with the assembly behind a comma. Null if there is none.</summary>
    public static Type? Find(string name)
    {
        int comma = name.IndexOf(',');
        var full = (comma < 0 ? name : name[..comma]).Trim();
        foreach (var assembly in Assemblies)
            if (assembly.GetType(full) is { } type)
                return type;
        return Type.GetType(name);
    }

    /// <summary>Classes of this name, without namespace, that are of a kind.</summary>
    internal static List<Type> Named(string name, Type kind) =>
        [.. byShortName.Value[name].Where(kind.IsAssignableFrom)];

    internal static IEnumerable<string> NamesOf(Type kind) =>
        byShortName.Value.Where(group => group.Any(kind.IsAssignableFrom)).Select(group => group.Key);

    /// <summary>A new object of a class that has a constructor without parameters.</summary>
    public static object Make(Type type) =>
        Activator.CreateInstance(type, nonPublic: true)
        ?? throw new InvalidOperationException($"{type} cannot be made");

    /// <summary>
    /// In declaration order: the class's own, private ones too, then inherited ones that are not private.
    /// </summary>
    public static List<FieldInfo> FieldsOf(Type type)
    {
        var fields = new List<FieldInfo>(type.GetFields(Declared));
        for (var at = type.BaseType; at is not null; at = at.BaseType)
            foreach (var field in at.GetFields(Declared))
                if (!field.IsPrivate)
                    fields.Add(field);
        return fields;
    }

    /// <summary>The field of exactly that name, or null.</summary>
    public static FieldInfo? Field(Type type, string name) =>
        FieldsOf(type).Find(field => field.Name == name);

    public static object? Read(object from, string field) =>
        (Field(from.GetType(), field) ?? throw Missing(from, field)).GetValue(from);

    /// <summary>The value is converted to the field's type first.</summary>
    public static void Write(object to, string field, object? value)
    {
        var found = Field(to.GetType(), field) ?? throw Missing(to, field);
        found.SetValue(to, Convert.To(found.FieldType, value));
    }

    static MissingFieldException Missing(object on, string field) => new(on.GetType().FullName, field);

    static Assembly[] FindAssemblies()
    {
        var engine = typeof(Types).Assembly;
        var all = new HashSet<Assembly> { engine };
        foreach (var loaded in AppDomain.CurrentDomain.GetAssemblies())
            Visit(loaded);
        // The compiler forgets references that no line uses, and content may be the only one to name a class.
        foreach (string file in Directory.EnumerateFiles(AppContext.BaseDirectory, "Duskline.*.dll"))
            Visit(Assembly.Load(Path.GetFileNameWithoutExtension(file)));
        return [.. all];

        // A project that nothing has called yet is not loaded, but content may name its classes.
        void Visit(Assembly assembly)
        {
            if (assembly.IsDynamic || all.Contains(assembly))
                return;
            var uses = assembly.GetReferencedAssemblies();
            if (!Array.Exists(uses, name => name.FullName == engine.FullName))
                return;
            all.Add(assembly);
            foreach (var name in uses)
                if (name.Name!.StartsWith("Duskline.", StringComparison.Ordinal))
                    Visit(Assembly.Load(name));
        }
    }
}
