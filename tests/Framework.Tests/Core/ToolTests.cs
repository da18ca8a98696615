namespace Duskline.Framework.Tests;

public sealed class ToolTests
{
    [Fact]
    public void The_seeded_generator_repeats_itself()
    {
        KVR_Math.SetRandomSeed(0);
        float[] drawn = [.. Enumerable.Range(0, 58).Select(_ => KVR_Math.SeededRandom())];
        Assert.Equal([0.21132116f, 0.70942217f, 0.54677212f], drawn[..3]);
        Assert.Equal((-0.6233282f, -145410), (drawn[57], KVR_Math.GetRandomSeed()));
        Assert.DoesNotContain(drawn[..57], value => value < 0);
        KVR_Math.SetRandomSeed(0);
    }

    [Fact]
    public void Curves_and_angles()
    {
        Assert.Equal(new(2, -6, 0), KVR_Math.Parabola(default, new Vector3(2, 0, 0), 2, 1.5f));
        Assert.Equal(
            (330, 20, -20),
            (
                KVR_Math.NormalizeAngle(-30),
                KVR_Math.AngleDifference(350, 10),
                KVR_Math.AngleDifference(10, 350)
            )
        );
        Assert.True(KVR_Math.LineSegmentsIntersect(default, new(2, 2), new(0, 2), new(2, 0)));
        Assert.False(KVR_Math.LineSegmentsIntersect(default, new(1, 1), new(1, 1), new(2, 0)));
    }

    [Theory]
    [InlineData(999.9f, "999")]
    [InlineData(1000, "1K")]
    [InlineData(-2500, "-2.5K")]
    [InlineData(999999, "1000.0K")]
    [InlineData(2000000, "2M")]
    public void Large_numbers_are_shortened(float amount, string shown)
    {
        using var culture = new InCulture("en-US");
        Assert.Equal(shown, KVR_Utility.AbbreviateNumber(amount));
    }

    [Fact]
    public void Small_numbers_keep_what_counts()
    {
        using var culture = new InCulture("en-US");
        static string Show(object value, bool whole) =>
            KVR_Utility.ToString(value, KVR_Utility.NumericFormat.FixedPoint, 2, true, whole);
        Assert.Equal(("0.004", "0.01", "0"), (Show(0.004f, false), Show(0.01f, false), Show(0.0, true)));
    }

    [Fact]
    public void A_countdown_stands_still_while_the_game_does_and_may_start_itself_again()
    {
        using var game = new TestHost();
        var timer = new KVR_Timer();
        int ended = 0;
        timer.StartTimer(2.5f, End);
        using (World.Clock.Hold("test"))
            game.Run(10);
        game.Run(2.9f);
        Assert.Equal(0, ended);
        game.Run(0.2f);
        Assert.Equal(1, ended);
        game.Run(1.1f);
        Assert.Equal(2, ended);

        void End()
        {
            if (++ended == 1)
                timer.StartTimer(1, End);
        }
    }

    [Theory]
    [InlineData(LogType.Error, "Error Assert Warning Log Exception")]
    [InlineData(LogType.Assert, "Assert Warning Log Exception")]
    [InlineData(LogType.Warning, "Warning Log Exception")]
    [InlineData(LogType.Log, "Log Exception")]
    [InlineData(LogType.Exception, "Exception")]
    public void A_category_lets_through(LogType least, string passing)
    {
        var category = new KVR_DebugCategory { MinLogLevel = least };
        Assert.Equal(passing, string.Join(' ', Enum.GetValues<LogType>().Where(category.ShouldLog)));
    }

    [Fact]
    public void Named_events_reach_also_those_who_come_and_go_meanwhile()
    {
        using var game = new TestHost();
        var bus = World.New("Bus").Add<KVR_EventManager>();
        bus.Events.Add(new() { EventName = "Go" });
        var heard = new List<string>();
        var first = Listener("first");
        var second = Listener("second");
        first.EventListeners[0].FloatEvent.Add(_ => first.Enabled = false);
        bus.TriggerEventFloat("Go", 1.5f);
        bus.TriggerEventFloat("Go", 2.5f);
        bus.TriggerEventInt("Go", 1);
        bus.TriggerEventFloat("Nobody", 1);
        Assert.Equal(["first 1.5", "second 1.5", "second 2.5"], heard);

        KVR_EventManagerListener Listener(string name)
        {
            var home = World.New(name);
            home.SetActive(false);
            var listener = home.Add<KVR_EventManagerListener>();
            listener.EventListeners =
            [
                new() { EventName = "Go", Parameters = Listenerlist.ParameterType.Int },
            ];
            listener
                .EventListeners[0]
                .FloatEvent.Add(value => heard.Add(FormattableString.Invariant($"{name} {value}")));
            home.SetActive(true);
            return listener;
        }
    }

    [Fact]
    public void A_reaction_waits_its_seconds_and_then_its_frames()
    {
        using var game = new TestHost();
        var component = World.New("Later").Add<KVR_CustomEvent>();
        var entry = new CustomEventParameters
        {
            EventType = EventOptions.WaitForSecond,
            delay = 2,
            WaitFrames = 3,
        };
        component._customEventParameters.Add(entry);
        component.Raise();
        game.Run(2);
        Assert.False(entry.Completed);
        game.Frames(5);
        Assert.True(entry.Completed);
    }

    [Fact]
    public void Labels_follow_the_language_with_their_values()
    {
        using var game = new TestHost();
        game.Log.Expect("No value found for key: No such term");
        var source = World.New("Words").Add<KVR_LocalizationSource>();
        var label = World.New("Label").Add<Text>();
        Assert.Equal("", source.GetLocalizedValueAndAddLocalizeComponent("No such term", label));
        Assert.Equal("No such term", label.Get<TextBinding>()!.Term);

        var manager = World.New("Manager").Add<KVR_LocalizationManager>();
        manager.OnTranslateRequestWithText.Add(asked =>
        {
            if (asked.Text == "Hello")
                manager.GetRespondWithComponent(("Hallo", asked.Label, asked.Font));
        });
        Assert.Equal("Hallo", manager.GetLocalizedValueAndAddLocalizeComponent("Hello", label));
        Assert.Equal("Bye", manager.GetLocalizedValueAndAddLocalizeComponent("Bye", label));
    }
}
