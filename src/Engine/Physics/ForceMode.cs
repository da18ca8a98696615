namespace Duskline.Engine;

/// <summary>How a push is counted.</summary>
public enum ForceMode
{
    /// <summary>A force in newtons that acts for 0.02 s, whatever the physics step is.</summary>
    Force,

    /// <summary>A kick: speed changes by impulse / mass.</summary>
    Impulse,

    /// <summary>Speed changes by this much, whatever the mass.</summary>
    VelocityChange,

    /// <summary>As <see cref="Force"/>, whatever the mass.</summary>
    Acceleration,
}

/// <summary>Axes along which a body cannot move or about which it cannot turn.</summary>
[Flags]
public enum Axes
{
    None = 0,
    MoveX = 1,
    MoveY = 2,
    MoveZ = 4,
    TurnX = 8,
    TurnY = 16,
    TurnZ = 32,
    Move = MoveX | MoveY | MoveZ,
    Turn = TurnX | TurnY | TurnZ,
    All = Move | Turn,
}
