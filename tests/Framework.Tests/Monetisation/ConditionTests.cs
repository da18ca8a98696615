/*
 * Checks ConditionManager, which keeps values by name and compares them with a GameCondition. The
 * cases go from one condition, to groups of conditions, to values that are changed, saved and
 * loaded after a restart. Only the last needs a TestHost, because it alone restarts the game.
 */
namespace Duskline.Framework.Tests;

using Is = ConditionOperator;
using Kind = ConditionValueType;

public sealed class ConditionTests
{
    /// <summary>
    /// Int rounds halves to the even neighbour, so 2.5 equals 2 and 3.5 equals 4. A value that
    /// can't become an int ("twelve", 1e20, null) fails even NotEquals. Modulo asks whether the
    /// remainder is 0; by 0, only an int 0 passes. int.MinValue by -1 needs care, because the plain
    /// C# operator throws there. Floats count as equal at 0.0005 apart but not at 0.002, and the
    /// number 5 is not the text "5".
    /// </summary>
    [Theory]
    [InlineData(1f, Kind.Int, Is.GreaterThanOrEqual, 1, true)]
    [InlineData(2.5f, Kind.Int, Is.Equals, 2, true)]
    [InlineData(3.5f, Kind.Int, Is.Equals, 4, true)]
    [InlineData("12", Kind.Int, Is.GreaterThan, 11, true)]
    [InlineData("twelve", Kind.Int, Is.NotEquals, 11, false)]
    [InlineData(1e20f, Kind.Int, Is.GreaterThan, 11, false)]
    [InlineData(null, Kind.Int, Is.NotEquals, 11, false)]
    [InlineData(-3, Kind.Int, Is.Modulo, 3, true)]
    [InlineData(4, Kind.Int, Is.Modulo, 3, false)]
    [InlineData(4, Kind.Int, Is.Modulo, 0, false)]
    [InlineData(0, Kind.Int, Is.Modulo, 0, true)]
    [InlineData(int.MinValue, Kind.Int, Is.Modulo, -1, true)]
    [InlineData(5, Kind.Int, (Is)7, 5, false)]
    [InlineData(1.0005f, Kind.Float, Is.Equals, 1f, true)]
    [InlineData(1.002f, Kind.Float, Is.Equals, 1f, false)]
    [InlineData("1.5", Kind.Float, Is.LessThan, 2f, true)]
    [InlineData(4.5f, Kind.Float, Is.Modulo, 1.5f, true)]
    [InlineData(4.5f, Kind.Float, Is.Modulo, 0f, false)]
    [InlineData(true, Kind.Bool, Is.NotEquals, true, true)]
    [InlineData(2, Kind.Bool, Is.Equals, true, true)]
    [InlineData(5, Kind.String, Is.NotEquals, "5", true)]
    [InlineData("a", Kind.String, Is.Equals, "A", false)]
    public void Values_are_compared_as_what_the_condition_says(
        object? value,
        Kind kind,
        Is comparison,
        object constant,
        bool fits
    )
    {
        // A boxed constant unboxes only to its own type, so one field gets it and the others get
        // defaults. A Float row must therefore write 1f, since a plain 1 would leave floatValue at
        // 0.
        var condition = new GameCondition
        {
            conditionName = "x",
            valueType = kind,
            operatorType = comparison,
            intValue = constant as int? ?? 0,
            floatValue = constant as float? ?? 0,
            boolValue = constant as bool? ?? false,
            stringValue = constant as string ?? "",
        };
        var values = new ConditionManager();
        values.SetConditionValue("x", value);
        Assert.Equal(fits, values.EvaluateCondition(condition));
    }

    [Fact]
    public void One_group_is_enough_and_an_empty_one_always_holds()
    {
        var values = new ConditionManager();
        // A name without a value fails its condition. No groups at all is false, but a group
        // without conditions is true and outweighs the failing one beside it.
        var never = new ConditionGroup { conditions = [new() { conditionName = "unknown" }] };
        Assert.False(values.EvaluateConditions(new()));
        Assert.False(values.EvaluateConditions(new() { conditionGroups = [never] }));
        Assert.True(values.EvaluateConditions(new() { conditionGroups = [never, new()] }));
    }

    [Fact]
    public void Counting_keeps_what_a_value_is_over_a_restart()
    {
        using var game = new TestHost();
        var values = new ConditionManager();
        values.SetConditionValue("wins", 3);
        // A whole number stays whole: 3 and 2.9 give 5, not 5.9 or 6. An unknown name becomes a
        // float instead, here 1f.
        values.IncrementCondition("wins", 2.9f);
        values.IncrementCondition("new", 1);
        // Neither toggling a number nor registering a name that already has a value may change it.
        values.ToggleCondition("wins");
        values.RegisterCondition("wins", 0);
        values.SetConditionValue("home", true);
        values.ToggleCondition("home");
        values.SaveConditions("Test_");

        game.Restart();
        var later = new ConditionManager();
        // Each name gets a value that differs from the saved one, so the results can only come
        // from loading.
        later.SetConditionValue("wins", 0);
        later.SetConditionValue("new", 0f);
        later.SetConditionValue("home", true);
        later.LoadConditions("Test_");
        Assert.Equal(
            [5, 1f, false, null],
            new[] { "wins", "new", "home", "other" }.Select(later.GetConditionValue)
        );
    }
}
