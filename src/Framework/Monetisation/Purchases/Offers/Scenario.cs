namespace Duskline.Framework;

/// <summary>When an offer comes: as soon as one of the groups holds.</summary>
public sealed class Scenario
{
    public List<ConditionGroup> conditionGroups = [];

    /// <summary>Waits until the player is in the main menu.</summary>
    public bool openOnMainMenuReturn;
}
