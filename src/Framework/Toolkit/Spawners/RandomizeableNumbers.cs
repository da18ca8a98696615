namespace Duskline.Framework;

/// <summary>A whole number, fixed or left to chance: then each reading draws anew.</summary>
public class RandomizeableInt
{
    public bool randomize;

    /// <summary>Drawn from the first up to, but never, the second.</summary>
    public Vector2 valueVector = new(0, 1);

    [Main]
    public int value = 1;

    public int GetValue() => randomize ? World.Random.Range((int)valueVector.X, (int)valueVector.Y) : value;

    public static implicit operator RandomizeableInt(int value) => new() { value = value };

    public static implicit operator int(RandomizeableInt number) => number.GetValue();
}

/// <summary>The same with a fraction; both ends may be drawn.</summary>
public class RandomizeableFloat
{
    public Vector2 valueVector = new(0, 1);

    [Main]
    public float value = 1;
    public bool randomize;

    public float GetValue() => randomize ? World.Random.Range(valueVector.X, valueVector.Y) : value;

    public static implicit operator RandomizeableFloat(float value) => new() { value = value };

    public static implicit operator float(RandomizeableFloat number) => number.GetValue();
}
