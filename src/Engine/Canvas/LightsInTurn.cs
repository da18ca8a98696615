namespace Duskline.Engine;

/// <summary>Its children light up one after the other, again and again.</summary>
public sealed class LightsInTurn : Component
{
    public float Seconds = 1.2f;

    /// <summary>Cover while not lit.</summary>
    public float Dim = 0.35f;

    readonly List<Graphic> lights = [];

    protected internal override void OnEnable()
    {
        lights.Clear();
        Object.GetAllInChildren(lights);
    }

    protected internal override void LateUpdate()
    {
        // A little longer than all of them, so that the row rests before it begins again.
        float at = (float)(Clock.UnscaledNow / Seconds % 1) * (lights.Count + 1);
        for (int i = 0; i < lights.Count; i++)
        {
            float lit = Math.Clamp(1 - MathF.Abs(at - i - 0.5f) / 1.2f, 0, 1);
            lights[i].Color.A = Dim + (1 - Dim) * lit * (2 - lit);
        }
    }
}
