namespace Duskline.Game;

/// <summary>Where the player is between the menu and the next street.</summary>
public enum Stage
{
    /// <summary>In the menu.</summary>
    Home,

    /// <summary>He wants to fight; the screen for it is still coming.</summary>
    Entering,

    /// <summary>On the road, in cover or on the run.</summary>
    Fighting,

    /// <summary>The level is won, and the next street is taken over.</summary>
    MovingOn,

    /// <summary>The level is lost; he chooses how to go on.</summary>
    Fallen,

    /// <summary>Out of the fight, behind the screen that leads to the menu.</summary>
    Leaving,
}
