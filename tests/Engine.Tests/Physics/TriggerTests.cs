namespace Duskline.Engine.Tests;

public sealed class TriggerTests : IDisposable
{
    sealed class Listener : Component
    {
        public Action? OnEnter;
        public List<string> Heard = [];

        protected internal override void OnTriggerEnter(Collider other)
        {
            Heard.Add("enter " + other.Object.Name);
            OnEnter?.Invoke();
        }

        protected internal override void OnTriggerStay(Collider other) =>
            Heard.Add("stay " + other.Object.Name);

        protected internal override void OnTriggerExit(Collider other) =>
            Heard.Add("exit " + other.Object.Name);

        public string Since()
        {
            string all = string.Join(", ", Heard);
            Heard.Clear();
            return all;
        }
    }

    readonly Yard yard = new();

    public void Dispose() => yard.Dispose();
    readonly Listener stop;
    readonly Listener soldier;
    readonly SphereCollider hull;

    public TriggerTests()
    {
        var volume = Yard.Ball(new(0, 0, 10), 2);
        volume.IsTrigger = true;
        volume.Object.Name = "stop";
        stop = volume.Object.Add<Listener>();

        // The collider is a child of the body: both objects may listen.
        var body = Yard.At(default);
        body.Add<Body>().IsKinematic = true;
        soldier = body.Add<Listener>();
        hull = Yard.At(default, body).Add<SphereCollider>();
        hull.Object.Name = "hull";
    }

    string Step(Action? change = null)
    {
        change?.Invoke();
        yard.Frames(1);
        return stop.Since();
    }

    [Fact]
    public void Entering_staying_and_leaving_are_told_to_both_sides()
    {
        Assert.Equal("", Step());
        Assert.Equal("enter hull", Step(() => soldier.Object.Position = new(0, 0, 9)));
        Assert.Equal("stay hull", Step());
        Assert.Equal("exit hull", Step(() => soldier.Object.Position = default));
        Assert.Equal("enter stop, stay stop, exit stop", soldier.Since());
    }

    [Fact]
    public void What_is_switched_off_leaves_without_a_word_and_enters_again()
    {
        Step(() => soldier.Object.Position = new(0, 0, 9));
        Assert.Equal("", Step(() => hull.Enabled = false));
        Assert.Equal("enter hull", Step(() => hull.Enabled = true));
        // Off and on between two steps: he was taken away and revived, and must arrive anew.
        Assert.Equal(
            "enter hull",
            Step(() =>
            {
                soldier.Object.SetActive(false);
                soldier.Object.SetActive(true);
            })
        );
        Assert.Equal("", Step(() => World.Destroy(soldier.Object)));
    }

    [Fact]
    public void Volume_that_goes_off_in_its_own_call_does_not_silence_the_other_side()
    {
        yard.Game.Log.Expect("one bad listener");
        stop.OnEnter = () =>
        {
            stop.Get<Collider>()!.Enabled = false;
            throw new InvalidOperationException("one bad listener");
        };
        Assert.Equal("enter hull", Step(() => soldier.Object.Position = new(0, 0, 9)));
        Assert.Equal("enter stop", soldier.Since());
    }

    [Fact]
    public void Only_pairs_with_different_bodies_on_colliding_layers_count()
    {
        Yard.Ball(new(0, 0, 10)).Object.Name = "crate";
        Assert.Equal("", Step());
        Physics.IgnoreCollision(hull, stop.Get<Collider>()!);
        Assert.Equal("", Step(() => soldier.Object.Position = new(0, 0, 9)));
        Physics.IgnoreCollision(hull, stop.Get<Collider>()!, false);
        Physics.SetLayerCollision(3, 0, false);
        Assert.Equal("", Step(() => hull.Object.Layer = 3));
        Physics.SetLayerCollision(3, 0, true);
        Assert.Equal("enter hull", Step());
        // Now the volume hangs on the same body, which the crate notices.
        Assert.Equal("exit hull, enter crate", Step(() => stop.Object.SetParent(soldier.Object)));
    }
}
