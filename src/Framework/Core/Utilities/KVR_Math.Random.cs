namespace quillmoor.bridge.runtime;

/// <summary>Chance: places around things, weighted choices, and a generator that repeats itself.</summary>
public static partial class KVR_Math
{
    static SceneObject? _Closest;
    static int _randomSeed;

    [OnReset]
    static void Forget()
    {
        _Closest = null;
        _randomSeed = 0;
    }

    static Chance Draw => World.Random;

    // ---- Places

    public static Vector3 RandomBetweenRadius3D(float minRad, float maxRad)
    {
        Vector3 way;
        do
            way = Draw.InSphere;
        while (IsZero(way));
        return Direction(way) * (minRad + (maxRad - minRad) * Draw.Value);
    }

    public static Vector3 RandomBetweenRadius2D(float minRad, float maxRad)
    {
        float radius = Draw.Range(minRad, maxRad);
        var (sin, cos) = SinCos(Draw.Range(0, 360));
        return new(radius * sin, radius * cos, 0);
    }

    /// <summary>A place around the centre, at the centre's height.</summary>
    public static Vector3 GetPositionAroundObject(Vector3 center, float radius)
    {
        var way = Draw.InSphere * radius;
        return new(center.X + way.X, center.Y, center.Z + way.Z);
    }

    public static Vector3 GetPositionAroundObject(SceneObject center, float radius) =>
        GetPositionAroundObject(center.Position, radius);

    /// <summary>A walkable place near the centre; zero when there is none.</summary>
    public static Vector3 RandomNavmeshLocation(float radius, Vector3 Center) =>
        Nav.Nearest(Center + Draw.InSphere * radius, radius) ?? Vector3.Zero;

    /// <summary>A point on the circle: 0 lies straight ahead, 90 to the right.</summary>
    public static Vector3 RandomPointInCircle(SceneObject trans, float radius, float MinAngle, float MaxAngle)
    {
        var (sin, cos) = SinCos(Draw.Range(MinAngle, MaxAngle));
        return trans.Position + (sin * trans.Right + cos * trans.Forward) * radius;
    }

    /// <summary>The same behind the object: 0 lies straight behind.</summary>
    public static Vector3 RandomBackPointInCircle(
        SceneObject trans,
        float radius,
        float MinAngle,
        float MaxAngle
    )
    {
        var (sin, cos) = SinCos(Draw.Range(MinAngle, MaxAngle));
        return trans.Position + (sin * trans.Right - cos * trans.Forward) * radius;
    }

    /// <summary>A negative alpha is drawn as well.</summary>
    public static Color RandomColor(float alpha)
    {
        if (alpha < 0)
            alpha = Draw.Value;
        return new(Draw.Value, Draw.Value, Draw.Value, alpha);
    }

    // ---- Choices

    /// <summary>A larger weight makes an item likelier. Both arrays must be equally long.</summary>
    public static T? WeightedRandom<T>(T[] items, float[] weights)
    {
        if (items.Length != weights.Length)
            return default;
        float total = 0;
        foreach (var weight in weights)
            total += weight;
        float drawn = total * Draw.Value;
        float sum = 0;
        for (int i = 0; i < items.Length; i++)
        {
            sum += weights[i];
            if (sum >= drawn)
                return items[i];
        }
        return items[^1];
    }

    public static SceneObject[] ShuffleArray(SceneObject[] _Array)
    {
        for (int i = 0; i < _Array.Length; i++)
        {
            int other = Draw.Range(0, _Array.Length);
            (_Array[i], _Array[other]) = (_Array[other], _Array[i]);
        }
        return _Array;
    }

    // ---- Scene objects

    /// <summary>The object itself or the first one of this name below it, inactive ones included.</summary>
    public static SceneObject? GetChildSceneObject(SceneObject fromSceneObject, string withName) =>
        fromSceneObject.Name == withName
            ? fromSceneObject
            : IPrefabVariantCreator.FindDeepChild(fromSceneObject, withName);

    /// <summary>An empty list answers as the last call did.</summary>
    public static SceneObject? GetClosestFromList(SceneObject[] Listeler, SceneObject FromThisPosition)
    {
        float nearest = float.PositiveInfinity;
        foreach (var candidate in Listeler)
        {
            float distance = Vector3.Distance(candidate.Position, FromThisPosition.Position);
            if (distance >= nearest)
                continue;
            nearest = distance;
            _Closest = candidate;
        }
        return _Closest;
    }

    // ---- The generator that repeats itself

    public static void SetRandomSeed(int seed) => _randomSeed = seed;

    public static int GetRandomSeed() => _randomSeed;

    internal static float SeededRandom()
    {
        _randomSeed = unchecked(_randomSeed * 9301 + 49297) % 233280;
        return _randomSeed / 233280f;
    }

    static Vector3 SeededPoint()
    {
        float x = 2 * SeededRandom() - 1;
        float y = 2 * SeededRandom() - 1;
        float z = 2 * SeededRandom() - 1;
        return new(x, y, z);
    }

    public static Vector3 SeededRandomBetweenRadius3D(float minRad, float maxRad)
    {
        Vector3 way;
        do
            way = SeededPoint();
        while (IsZero(way));
        return Direction(way) * (minRad + (maxRad - minRad) * SeededRandom());
    }

    public static Vector3 SeededGetPositionAroundObject(SceneObject center, float radius)
    {
        Vector3 way;
        do
            way = SeededPoint();
        while (IsZero(way) || way.LengthSquared() > 1);
        var at = center.Position;
        return new(at.X + way.X * radius, at.Y, at.Z + way.Z * radius);
    }
}
