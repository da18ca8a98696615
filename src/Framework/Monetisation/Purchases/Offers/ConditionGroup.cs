namespace Duskline.Framework;

/// <summary>Holds when all its conditions do, and when it has none.</summary>
public sealed class ConditionGroup
{
    public List<GameCondition> conditions = [];
}

/// <summary>A value that authoring tools can offer.</summary>
public sealed class ConditionDefinition
{
    public string name = "";
    public ConditionValueType valueType;
}
