namespace Duskline.Game;

/// <summary>How long a change waits, how long it takes, and how it eases.</summary>
public class AnimOptions
{
    public float Delay;
    public float Duration = 1;
    public Ease Ease = Ease.Linear;
}

/// <summary>A movement in hops.</summary>
public sealed class JumpAnimOptions : AnimOptions
{
    public float JumpForce = 100;
    public int JumpTimes = 1;
}
