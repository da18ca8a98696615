/*
 * Checks what World.Clone carries over from an object and its children. References inside the
 * cloned tree must lead to the copied objects, those that lead out of it stay as they are, and
 * containers are made anew. Gear offers a field for each of these cases, while Noting and the
 * shared Diary show which callbacks the copy receives.
 */
namespace Duskline.Engine.Tests;

public sealed class CopyTests : IDisposable
{
    readonly TestHost game = new();

    public void Dispose() => game.Dispose();

    interface ITarget;

    /// <summary>
    /// The fields reach other objects by different routes: directly, through an interface in a
    /// list, through a plain class in a dictionary, and through a field typed only as object.
    /// </summary>
    sealed class Gear : Component, ITarget
    {
        public string Label = "";
        public SceneObject? Inside;
        public Component? Outside;
        public List<ITarget> Targets = [];
        public Dictionary<string, Slot> Slots = [];
        public object? Anything;
        public SceneEvent<int> Fired = new();

        /// <summary>
        /// State is left out of a copy: 5 in the source becomes 0.
        /// </summary>
        [State]
        public int Played;

        /// <summary>
        /// The attribute gets a private field copied. The plain private field below is not, so (3,
        /// 4) arrives as (3, 0).
        /// </summary>
        [Authored]
        int hidden;

        int forgotten;

        public (int, int) Private
        {
            get => (hidden, forgotten);
            set => (hidden, forgotten) = value;
        }
    }

    sealed class Slot
    {
        public SceneObject? Chest;
        public int Coins;
    }

    [Fact]
    public void A_copy_points_into_itself_and_shares_nothing_but_the_outside()
    {
        var outside = World.New("Outside").Add<Quiet>();
        var rack = World.New("Rack", World.New("Room"));
        rack.LocalPosition = new Vector3(1, 2, 3);
        rack.Tag = "Rack";
        var chest = World.New("Chest", rack);
        var gear = rack.Add<Gear>();
        var other = chest.Add<Gear>();
        gear.Label = "main";
        gear.Inside = chest;
        gear.Outside = outside;
        gear.Targets.Add(other);
        gear.Slots["a"] = new Slot { Chest = chest, Coins = 7 };
        gear.Anything = new List<SceneObject> { chest, outside.Object };
        gear.Played = 5;
        gear.Private = (3, 4);
        gear.Fired.Add(() => Diary.Write("fired"));

        var home = World.New("Home");
        home.Position = new Vector3(10, 0, 0);
        // The local position (1, 2, 3) is kept under the new parent at (10, 0, 0), which gives
        // (11, 2, 3) in the world.
        var copy = World.Clone(rack, home);
        var made = copy.Get<Gear>()!;
        var inside = copy.Child("Chest")!;

        Assert.Equal("Rack(Clone)", copy.Name);
        Assert.Equal(("Rack", new Vector3(11, 2, 3)), (copy.Tag, copy.Position));
        Assert.NotSame(chest, inside);
        Assert.Same(inside, made.Inside);
        Assert.Same(outside, made.Outside);
        Assert.Same(inside.Get<Gear>(), made.Targets[0]);
        Assert.NotSame(gear.Slots["a"], made.Slots["a"]);
        Assert.Equal((inside, 7), (made.Slots["a"].Chest, made.Slots["a"].Coins));
        // The list is found by its runtime value, not by the field's type: its chest is exchanged
        // for the copied one, the outside object stays.
        Assert.Equal([inside, outside.Object], (List<SceneObject>)made.Anything!);
        Assert.Equal((0, (3, 0)), (made.Played, made.Private));
        // The source's handler would write "fired"; an empty diary shows that the copy's event did
        // not take it over.
        made.Fired.Raise(1);
        Assert.Equal("", Diary.Read());
    }

    [Fact]
    public void A_copy_is_as_active_as_its_source_and_leaves_out_what_was_destroyed()
    {
        var soldier = World.New("Soldier");
        World.New("Gun", soldier);
        // A destroyed object stays attached until the end of the frame, so Clone itself has to
        // pass over the hat.
        World.Destroy(World.New("Hat", soldier));
        soldier.Add<Noting>().Enabled = false;
        soldier.SetActive(false);
        // Drops what the source wrote while it was set up.
        Diary.Read();

        var copy = World.Clone(soldier);
        Assert.False(copy.ActiveSelf);
        Assert.Equal(["Gun"], copy.Children.Select(child => child.Name));
        // The copy was inactive from the start, so Awake comes only now. Enabled was copied as
        // false, so neither enable nor start follows.
        copy.SetActive(true);
        game.Frames(1);
        Assert.Equal("Soldier(Clone).awake", Diary.Read());
    }
}
