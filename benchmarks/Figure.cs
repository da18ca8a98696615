using Duskline.Engine;

namespace Duskline.Benchmarks;

/// <summary>
/// One thing that must stay fast. Write a class for it in the folder of its subject; both modes of the
/// program find it by themselves.
/// </summary>
public abstract class Figure
{
    readonly TestTime time = new();

    /// <summary>What is done, as a player or a developer would say it.</summary>
    public abstract string Name { get; }

    /// <summary>The most that one call of <see cref="Run"/> may take.</summary>
    public abstract double GoalMicroseconds { get; }

    /// <summary>
    /// Which call counts when all are sorted by time: 0.99 = all but the slowest hundredth.
    /// </summary>
    public virtual double Share => 0.5;

    /// <summary>The most that one call may allocate; endless if left out.</summary>
    public virtual double GoalBytes => double.PositiveInfinity;

    /// <summary>Builds what is measured, in a new and empty world.</summary>
    public abstract void Prepare();

    /// <summary>What is measured.</summary>
    public abstract void Run();

    public virtual void CleanUp() { }

    public void PrepareInNewWorld()
    {
        // A figure before may have played a whole game, whose managers would take the new ones for doubles.
        Hooks.ResetStatics();
        _ = new World(new Clock(time), seed: 1);
        Prepare();
    }

    /// <summary>A frame of 1/60 s.</summary>
    protected void Frame()
    {
        time.NextFrame();
        World.Current.Frame();
    }

    public override string ToString() => Name;

    public static List<Figure> All() =>
        [
            .. from type in typeof(Figure).Assembly.GetTypes()
            where type.IsSubclassOf(typeof(Figure)) && !type.IsAbstract
            orderby type.FullName
            select (Figure)Activator.CreateInstance(type)!,
        ];
}
