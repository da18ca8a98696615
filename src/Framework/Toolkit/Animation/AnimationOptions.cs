namespace Duskline.Framework;

/// <summary>The way a sliding panel moves.</summary>
public enum Direction
{
    NONE = 0,
    UP = 1,
    RIGHT = 2,
    DOWN = 3,
    LEFT = 4,
}

/// <summary>How a change of size moves.</summary>
public enum ScaleType
{
    PUNCH = 0,
    SHAKE = 1,
    DEFAULT = 2,
}

/// <summary>Whether something comes or goes.</summary>
public enum AnimType
{
    In = 0,
    Out = 1,
}

/// <summary>How something on the canvas comes and goes.</summary>
public class AnimationOptions
{
    public bool slide;
    public bool zoom;
    public bool fade;
    public Direction direction;
    public float time = 0.3f;
    public float delay;
    public Ease ease = Ease.Linear;

    /// <summary>Runs while the game is paused. Without it a pause menu would never open.</summary>
    public bool ignoreTimeScale = true;
}

/// <summary>How something on the canvas draws attention by its size.</summary>
public class ScaleShakePunchAnimationOptions
{
    /// <summary>How far a punch goes; for DEFAULT the size to reach.</summary>
    public Vector3 scale = new(0.1f, 0.1f, 0);
    public ScaleType scaleType;

    /// <summary>For DEFAULT: Out goes to the size, In comes back from it.</summary>
    public AnimType animType = AnimType.Out;
    public int vibrato = 10;
    public float elasticity = 1;

    /// <summary>Of a shake.</summary>
    public float strength = 1;
    public float randomness = 90;

    /// <summary>For DEFAULT: the size is added to the present one.</summary>
    public bool relative = true;
    public float time = 0.15f;
    public float delay;
    public Ease ease;
    public bool ignoreTimeScale = true;
}
