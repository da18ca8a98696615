namespace Duskline.Game;

public static class KVR_HealthCalls
{
    /// <summary>A hit that kills for certain, whatever the difficulty takes off it.</summary>
    public static float LethalDamage(this KVR_Health health)
    {
        float factor = health.Difficulty?.DifficultyResult() ?? 0;
        float left = Math.Max(health.MaxHealth, health.CurrentHealth) - health.MinHealth;
        return factor > 0 ? MathF.Ceiling(left / factor) : left;
    }
}
