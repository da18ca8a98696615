namespace quillmoor.chestsytem.runtime;

/// <summary>When and how long something moves.</summary>
public class AnimOptions
{
    public float Delay;
    public float Duration = 0.5f;
    public Ease Ease = Ease.Linear;
}

/// <summary>The same in hops.</summary>
public sealed class JumpAnimOptions : AnimOptions
{
    /// <summary>Height of each hop.</summary>
    public float JumpForce = 100;
    public int JumpTimes = 1;
}
