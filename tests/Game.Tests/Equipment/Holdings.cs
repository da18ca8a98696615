using System.Reflection;

namespace Duskline.Game.Tests.Equipment;

/// <summary>
/// Everything that the game still holds on to, counted by type: scene objects, tweens, textures, and
/// everybody who listens to something.
/// </summary>
sealed class Holdings
{
    static readonly Dictionary<Type, FieldInfo[]> fields = [];
    readonly Dictionary<Type, int> counts = [];
    readonly Dictionary<Type, object> lastOf = [];
    readonly Dictionary<object, object?> holders = new(ReferenceEqualityComparer.Instance);
    readonly Queue<object> open = new();

    /// <summary>
    /// Types of which there were so many more each time, with somebody who holds the last one. What came only once, as
    /// a closed window in a list that will be used again, is no leak.
    /// </summary>
    public IEnumerable<string> GrownSteadily(Holdings before, Holdings first, int more) =>
        from type in counts.Keys
        let now = counts[type] - before.counts.GetValueOrDefault(type)
        let then = before.counts.GetValueOrDefault(type) - first.counts.GetValueOrDefault(type)
        where now >= more && then >= more
        orderby now descending
        select $"{now} {WayTo(lastOf[type])}";

    string WayTo(object? thing)
    {
        var way = new List<string>();
        for (; thing is not null; thing = holders.GetValueOrDefault(thing))
            way.Add(
                thing is Delegate call
                    ? $"{call.Method.DeclaringType}.{call.Method.Name}"
                    : thing.GetType().ToString()
            );
        return string.Join(" < ", way.Count > 8 ? [.. way.Take(2), "...", .. way.TakeLast(6)] : way);
    }

    public Holdings()
    {
        foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies())
            if (IsOurs(assembly))
                foreach (var type in assembly.GetTypes())
                    if (!type.ContainsGenericParameters)
                        foreach (
                            var field in type.GetFields(
                                BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic
                            )
                        )
                            if (!field.IsLiteral && !field.FieldType.IsByRefLike)
                                Note(field.GetValue(null), null);
        while (open.TryDequeue(out var thing))
        {
            counts[thing.GetType()] = counts.GetValueOrDefault(thing.GetType()) + 1;
            lastOf[thing.GetType()] = thing;
            if (thing is Array array)
            {
                if (!array.GetType().GetElementType()!.IsPrimitive)
                    foreach (var element in array)
                        Note(element, thing);
            }
            else if (thing is Delegate heard)
                foreach (var one in heard.GetInvocationList())
                {
                    Note(one, thing);
                    Note(one.Target, one);
                }
            else
                foreach (var field in FieldsOf(thing.GetType()))
                    Note(field.GetValue(thing), thing);
        }
    }

    void Note(object? value, object? holder)
    {
        if (
            value is null or string or Type or MemberInfo or Assembly or Thread
            || value.GetType().IsPrimitive
        )
            return;
        // What was loaded once stays, and more may be loaded at any time.
        if (value is Template || value.GetType().Name == "Library")
            return;
        if (holders.TryAdd(value, holder))
            open.Enqueue(value);
    }

    static bool IsOurs(Assembly assembly) =>
        assembly.GetName().Name is "Duskline.Engine" or "Duskline.Framework" or "Duskline.Game";

    static FieldInfo[] FieldsOf(Type type)
    {
        if (fields.TryGetValue(type, out var known))
            return known;
        var found = new List<FieldInfo>();
        for (var t = type; t is not null && t != typeof(object); t = t.BaseType)
            found.AddRange(
                t.GetFields(
                        BindingFlags.Instance
                            | BindingFlags.Public
                            | BindingFlags.NonPublic
                            | BindingFlags.DeclaredOnly
                    )
                    .Where(field =>
                        !field.FieldType.IsPrimitive && !field.FieldType.IsPointer && !field.FieldType.IsEnum
                    )
            );
        return fields[type] = [.. found];
    }
}
