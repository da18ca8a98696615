using System.Reflection;

namespace Duskline.Engine.Tests;

public sealed class SceneEventTests : IDisposable
{
    readonly TestHost game = new();

    public void Dispose() => game.Dispose();

    sealed class Lamp : Component
    {
        public void Blink() => Diary.Write("blink");

        public void Set(float brightness) => Diary.Write($"set {brightness}");

        public void Mix(int red, string name) => Diary.Write($"mix {red} {name}");

        public void Fail() => throw new InvalidOperationException("burnt out");
    }

    static void Wire(SceneEventBase to, Lamp lamp, string operation, bool pass, object? constant = null)
    {
        var method = typeof(Lamp).GetMethod(operation, BindingFlags.Instance | BindingFlags.Public)!;
        var call = SceneEventBase.Compile(method, to.Argument, pass)!;
        to.authored = [.. to.authored, new() { Target = lamp, Invoke = call, Constant = constant }];
    }

    [Fact]
    public void Authored_calls_come_first_and_take_what_they_want()
    {
        using var plain = new InCulture("");
        var lamp = World.New("Lamp").Add<Lamp>();
        var happened = new SceneEvent<(int, string)>();
        happened.Add(value => Diary.Write($"heard {value.Item2}"));
        Wire(happened, lamp, "Blink", pass: false);
        Wire(happened, lamp, "Set", pass: false, constant: 0.5f);
        Wire(happened, lamp, "Mix", pass: true);
        happened.Raise((3, "red"));
        Assert.Equal("blink set 0.5 mix 3 red heard red", Diary.Read());
        happened.RemoveAll();
        happened.Raise((4, "blue"));
        Assert.Equal("blink set 0.5 mix 4 blue", Diary.Read());
        Assert.Null(SceneEventBase.Compile(typeof(Lamp).GetMethod("Set")!, typeof(string), true));
    }

    [Fact]
    public void Listeners_may_come_and_go_while_it_is_raised_and_one_that_fails_stops_none()
    {
        game.Log.Expect("burnt out");
        var lamp = World.New("Lamp").Add<Lamp>();
        var happened = new SceneEvent();
        void Leaves()
        {
            Diary.Write("leaves");
            happened.Remove(Leaves);
            happened.Add(() => Diary.Write("new"));
        }
        happened.Add(Leaves);
        happened.Add(lamp.Fail);
        happened.Add(lamp.Blink);
        happened.Add(lamp.Blink);
        happened.Remove(lamp.Blink);
        happened.Remove(() => { });
        happened.Raise();
        Assert.Equal("leaves blink", Diary.Read());

        World.Destroy(lamp);
        happened.Raise();
        Assert.Equal("blink new", Diary.Read());
        game.Frames(1);
        happened.Raise();
        Assert.Equal("new", Diary.Read());
    }
}
