/*
 * Checks when components get their callbacks, from waking to quitting, and what destruction and
 * pauses do to them. Noting writes each callback to the shared Diary under its object's name, and
 * its During hook lets a test act in the middle of one. Reading the Diary also empties it, so
 * tests read once after their setup and each comparison covers only what has happened since the
 * last reading.
 */
namespace Duskline.Engine.Tests;

public sealed class LifeTests : IDisposable
{
    readonly TestHost game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Components_wake_inside_the_call_and_start_before_their_first_update()
    {
        World.New("A").Add<Noting>();
        Assert.Equal("A.awake A.enable", Diary.Read());
        game.Frames(2);
        Assert.Equal("A.start A.update A.late A.update A.late", Diary.Read());
    }

    [Fact]
    public void Inactive_objects_wake_when_first_switched_on_and_disabled_components_start_when_enabled()
    {
        var lamp = World.New("A");
        // Switched off before the component is added, since Add on an active object would wake it
        // at once.
        lamp.SetActive(false);
        var noting = lamp.Add<Noting>();
        noting.Enabled = false;
        game.Frames(1);
        Assert.Equal("", Diary.Read());

        // Waking depends on the object alone, so the disabled component gets Awake, but no enable
        // or start.
        lamp.SetActive(true);
        game.Frames(1);
        Assert.Equal("A.awake", Diary.Read());

        // Enable and disable are told at once, each time. Start waits for the next frame and comes
        // once, however often the component was switched before.
        noting.Enabled = true;
        noting.Enabled = false;
        noting.Enabled = true;
        game.Frames(1);
        Assert.Equal("A.enable A.disable A.enable A.start A.update A.late", Diary.Read());
    }

    [Fact]
    public void A_copy_wakes_class_order_by_class_order()
    {
        var street = World.New("Street");
        street.SetActive(false);
        World.New("A", street).Add<Noting>();
        World.New("B", street).Add<Noting>();
        World.New("C", street).Add<EarlyNoting>();
        // Everything below the street wakes in this call. EarlyNoting has order -5, so C goes
        // through awake and enable before the others, though it was added last. Within one class
        // all wake first and then all are enabled.
        street.SetActive(true);
        Assert.Equal("C.awake C.enable A.awake B.awake A.enable B.enable", Diary.Read());
        game.Frames(1);
        Assert.Equal("C.start A.start B.start C.update A.update B.update C.late A.late B.late", Diary.Read());
    }

    [Fact]
    public void Destroyed_objects_count_as_none_at_once_and_leave_at_the_end_of_the_frame()
    {
        var parent = World.New("Parent");
        var child = World.New("Child", parent);
        var saved = World.New("Saved", parent);
        var noting = child.Add<Noting>();
        game.Frames(1);
        Diary.Read();

        World.Destroy(parent);
        // Destroying twice must not bring a second Child.destroy.
        World.Destroy(parent);
        // The component counts as dead at once and Find passes over it, yet Get still reaches it
        // until the frame ends.
        Assert.False(noting.Alive());
        Assert.Same(noting, child.Get<Noting>());
        Assert.Null(World.Find<Noting>());
        // Taking a child out before the frame ends saves it from its parent's destruction.
        saved.SetParent(null);

        game.Frames(1);
        Assert.Equal("Child.disable Child.destroy", Diary.Read());
        Assert.True(saved.Alive());
        Assert.DoesNotContain(parent, World.Current.Roots);
        game.Frames(1);
        Assert.Equal("", Diary.Read());
    }

    [Fact]
    public void A_second_singleton_that_destroys_itself_does_nothing_more()
    {
        var second = World.New("Second");
        second.SetActive(false);
        // The hook runs inside Awake, so enable and start never come. It runs again inside the
        // destroy callback, where destroying once more has no effect. The second component has not
        // woken yet, so it hears nothing, not even destroy.
        second.Add<Noting>().During = _ => World.Destroy(second);
        second.Add<Noting>();
        second.SetActive(true);
        game.Frames(2);
        Assert.Equal("Second.awake Second.destroy", Diary.Read());
    }

    [Fact]
    public void Callbacks_may_turn_everything_round_again()
    {
        var lamp = World.New("A");
        var noting = lamp.Add<Noting>();
        // The object is switched on again while it is still being switched off. The inner call
        // must win: enable follows disable, and the component ends up active.
        noting.During = what =>
        {
            if (what == "disable")
                lamp.SetActive(true);
        };
        Diary.Read();
        lamp.SetActive(false);
        Assert.True(noting.IsActiveAndEnabled);
        Assert.Equal("A.disable A.enable", Diary.Read());
    }

    [Fact]
    public void Delayed_destruction_counts_game_time_unless_told_otherwise()
    {
        var body = World.New("Body");
        var coin = World.New("Coin");
        World.Destroy(body, 0.5f);
        World.Destroy(coin, 0.5f, realTime: true);
        // The countdown goes on for an inactive object.
        body.SetActive(false);
        // During the hold one real second passes but no game time, so only the coin is due. The
        // body goes later, after 0.6 s of game time.
        using (World.Clock.Hold("settings"))
            game.Run(1);
        Assert.True(body.Alive());
        Assert.False(coin.Alive());
        game.Run(0.6f);
        Assert.False(body.Alive());
    }

    [Fact]
    public void A_failing_callback_stops_nothing_else()
    {
        game.Log.Expect("broken lamp");
        var broken = World.New("A").Add<Noting>();
        World.New("B").Add<Noting>();
        game.Frames(1);
        Diary.Read();
        // Noting writes its entry before it calls the hook, so A's lines still appear although
        // each of its callbacks throws. B's lines show that the rest of the frame goes on.
        broken.During = what => throw new InvalidOperationException("broken lamp");
        game.Frames(1);
        Assert.Equal("A.update B.update A.late B.late", Diary.Read());
        // Ends the throwing, so that no later callback of this component fails.
        broken.During = null;
    }

    [Fact]
    public void Quitting_tells_everyone_in_order_and_stores_write_last()
    {
        World.New("A").Add<Noting>();
        World.New("B").Add<Noting>();
        World.Current.On(Phase.Closing, () => Diary.Write("stores"));
        Diary.Read();
        World.Current.Close();
        // Each callback goes round all objects before the next one begins. No frame was run, so
        // the components never started, yet they are told of quitting and destruction all the
        // same.
        Assert.Equal(
            "A.focus=False B.focus=False A.quit B.quit A.disable B.disable A.destroy B.destroy stores",
            Diary.Read()
        );
    }

    [Fact]
    public void An_advert_pauses_the_game_until_the_last_cover_is_gone()
    {
        World.New("A").Add<Noting>();
        game.Frames(1);
        Diary.Read();
        // Two covers overlap. The component hears of the pause once, with the first, and of its
        // end once, with the last; the clock stays held in between.
        var minimised = App.Pause("minimised");
        var advert = App.Pause("advert");
        minimised.Dispose();
        Assert.True(World.Clock.IsHeld);
        advert.Dispose();
        Assert.False(World.Clock.IsHeld);
        Assert.Equal("A.pause=True A.pause=False", Diary.Read());
    }
}
