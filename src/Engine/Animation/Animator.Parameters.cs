namespace Duskline.Engine;

/// <remarks>Parameters are set by name. An unknown one warns once and changes nothing.</remarks>
public sealed partial class Animator
{
    float[] values = [];
    static readonly HashSet<(AnimationController, string)> unknown = [];

    public bool Has(string name) => Ready()?.Find(name) >= 0;

    public void Set(string name, float value) => Write(name, value);

    public void Set(string name, int value) => Write(name, value);

    public void Set(string name, bool value) => Write(name, value ? 1 : 0);

    /// <summary>Stays set until a change of state uses it.</summary>
    public void SetTrigger(string name) => Write(name, 1);

    public void ResetTrigger(string name) => Write(name, 0);

    public float GetFloat(string name) => Find(name) is var i and >= 0 ? values[i] : 0;

    public bool GetBool(string name) => GetFloat(name) != 0;

    void Write(string name, float value)
    {
        int i = Find(name);
        if (i >= 0)
            values[i] = value;
    }

    int Find(string name)
    {
        int i = Ready()?.Find(name) ?? -1;
        if (i < 0 && controller is not null && unknown.Add((controller, name)))
            Log.Warning($"{controller.Key} has no parameter '{name}'", this);
        return i;
    }

    [OnReset]
    static void Forget() => unknown.Clear();
}
