namespace Duskline.Engine.Tests.Content;

public class AssetsTests
{
    sealed class Chest : Asset
    {
        public int Coins;
        public Chest? Next;

        [State]
        public string Loaded = "";

        protected internal override void OnLoaded() => Loaded += Coins;
    }

    sealed class Waker : Component
    {
        public static readonly List<string> Heard = [];

        protected internal override void Awake() => Heard.Add($"awake at {Object.Position.X}");
    }

    static ContentFixture Chests() =>
        new ContentFixture()
            .Write(
                "chests.yaml",
                "assets: Chest\nGold: { Coins: 9, Next: Wood }\nWood: { Coins: 1, Next: Gold }\n"
            )
            .Write("a/Iron.yaml", "asset: Chest\nCoins: 5\n")
            .Write("lamp.yaml", "template: Lamp\nat: [1, 0, 0]\nWaker:\n")
            .Use();

    [Fact]
    public void One_object_per_asset_whatever_the_road_to_it()
    {
        using var content = Chests();
        using var game = new TestHost();
        var gold = Assets.Load<Chest>("chests/Gold")!;
        Assert.Equal((9, "9"), (gold.Coins, gold.Loaded));
        Assert.Same(gold, gold.Next!.Next);
        Assert.Same(gold, Assets.All<Chest>("chests")[0]);
        Assert.Equal(
            ["a/Iron", "chests/Gold", "chests/Wood"],
            Assets.All<Chest>().Select(chest => chest.Key)
        );
        Assert.Null(Assets.Load<Chest>("lamp"));

        // The next game meets what the files say, not what this one made of it.
        gold.Coins = 100;
        game.Restart();
        Assert.Equal(9, Assets.Load<Chest>("chests/Gold")!.Coins);
    }

    [Fact]
    public void Answers_come_in_a_later_frame_in_order_of_request()
    {
        using var content = Chests();
        using var game = new TestHost();
        Waker.Heard.Clear();
        Assets.Load<Chest>("chests/Gold");
        var cached = Assets.LoadAsync<Chest>("chests/Gold");
        var missing = Assets.LoadAsync<Chest>("chests/Silver");
        var lamp = Assets.InstantiateAsync("lamp", pose: (new(7, 0, 0), Quaternion.Identity));
        var unseen = Assets.InstantiateAsync("lamp");
        cached.Completed += _ => Waker.Heard.Add("cached");
        missing.Completed += _ => Waker.Heard.Add("missing");
        lamp.Completed += _ => Waker.Heard.Add("lamp");
        unseen.Completed += _ => Waker.Heard.Add("unseen");
        unseen.Release();
        Assert.False(cached.IsDone);

        game.Frames(1);
        Assert.Equal(["cached", "missing", "awake at 7", "lamp"], Waker.Heard);
        Assert.Equal((false, "no Chest 'chests/Silver'"), (missing.Succeeded, missing.Error));
        Assert.Equal((false, false), (unseen.IsValid, unseen.IsDone));

        cached.Completed += _ => Waker.Heard.Add("late");
        Assert.DoesNotContain("late", Waker.Heard);
        lamp.Release();
        lamp.Release();
        Assets.ReleaseInstance(lamp.Result);
        game.Frames(1);
        Assert.Contains("late", Waker.Heard);
        Assert.Empty(World.Current.Roots);
    }

    [Fact]
    public void Awaited_assets_come_back_on_the_main_thread()
    {
        using var content = Chests();
        using var game = new TestHost();
        var coins = new List<int>();
        async void Count()
        {
            var all = new[] { "Gold", "Wood" }
                .Select(name => Assets.LoadAsync<Chest>($"chests/{name}"))
                .ToArray();
            foreach (var chest in all)
                coins.Add((await chest)!.Coins);
        }
        Count();
        Assert.Empty(coins);
        game.Until(() => coins.Count == 2, 1);
        Assert.Equal([9, 1], coins);
    }

    [Fact]
    public void Game_goes_on_without_the_broken_piece()
    {
        using var content = new ContentFixture()
            .Write("lamp.yaml", "template: Lamp\nLight: { range: wide, intensity: 3 }\nGlow:\n")
            .Use();
        using var game = new TestHost();
        game.Log.Expect("lamp.yaml(2,17): expected a number, got 'wide'");
        game.Log.Expect("lamp.yaml(3,1): no component class 'Glow'");
        var lamp = Assets.Load<Template>("lamp")!.Instantiate();
        Assert.Equal(3, lamp.Get<Light>()!.Intensity);
    }

    [Theory]
    [InlineData(typeof(int), "7", 7)]
    [InlineData(typeof(int), 2.5, 2)]
    [InlineData(typeof(int), "3.5", 4)]
    [InlineData(typeof(float), "1.5", 1.5f)]
    [InlineData(typeof(bool), "True", true)]
    [InlineData(typeof(string), 1.5, "1.5")]
    [InlineData(typeof(LogLevel), "warning", LogLevel.Warning)]
    [InlineData(typeof(LogLevel), 2L, LogLevel.Error)]
    public void Values_from_sheets_fit_the_field(Type type, object value, object expected) =>
        Assert.Equal(expected, Convert.To(type, value));
}
