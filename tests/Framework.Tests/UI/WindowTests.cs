using System.Runtime.CompilerServices;
using Duskline.Framework;

namespace Duskline.Tests.UI;

public class WindowTests
{
    const string Question = "ui/windows/question";

    [Fact]
    public void Sixty_windows_leave_nothing_behind()
    {
        using var screen = new GameScreen();
        OpenAndClose(screen, byTap: true);
        screen.Game.Run(1);
        var (objects, tweens) = (Count(), Tweens.Count);
        var windows = new List<WeakReference>();
        for (var i = 0; i < 60; i++)
        {
            windows.Add(OpenAndClose(screen, byTap: i % 2 == 0));
            screen.Game.Run(0.5f);
        }
        Assert.Equal((objects, tweens), (Count(), Tweens.Count));
        // A listener left behind anywhere would hold its window in memory.
        GC.Collect();
        Assert.True(windows.Count(window => window.IsAlive) <= 1);
        Assert.Empty(GameScreen.Manager.GetAllspawnedUIs());
        Assert.Equal(50, GameScreen.Manager.GetNextSortingOrder(50));
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    static WeakReference OpenAndClose(GameScreen screen, bool byTap)
    {
        var window = screen.Open(Question, new(["UI_Ok", "Plain"], null, [null]), () => { });
        screen.Game.Run(0.5f);
        if (byTap)
            screen.Game.Tap("No");
        else
            GameScreen.Manager.Destroy(window);
        return new(window);
    }

    static int Count()
    {
        var all = new List<Component>();
        World.FindAll(all, inactive: true);
        return all.Count;
    }

    [Fact]
    public void A_window_tells_each_step_once_whatever_interrupts_it()
    {
        using var screen = new GameScreen();
        var told = new List<string>();
        var window = screen.Open(Question, closed: () => told.Add("closed"));
        window.closeAction = KVR_UIElement.CloseAction.Disable;
        window.PostOpenAction.Add(() => told.Add("open"));
        window.PreCloseAction.Add(() => told.Add("closing"));
        screen.Game.Run(0.5f);
        Assert.Equal(["open"], told);

        window.ForceClose();
        window.ForceClose(); // a nervous finger
        screen.Game.Frames(2);
        window.Open(); // the rest of the closing must not hide it again
        Assert.Equal(["open", "closing", "closed"], told);
        Assert.True(window.Object.Active);
        screen.Game.Run(0.5f);
        Assert.Equal((true, Vector3.One), (window.Object.Active, window.AnimationObjectRect!.Object.LocalScale));

        window.Close();
        screen.Game.Run(0.5f);
        Assert.False(window.Object.Active);
        GameScreen.Manager.Destroy(window); // hidden: no closing will end and take it away
        Assert.False(window.Alive());
    }

    [Fact]
    public void A_known_template_is_there_when_the_call_returns()
    {
        using var screen = new GameScreen();
        var came = new List<string>();
        void Ask() =>
            GameScreen.Manager.SpawnPopupWithAssetReference(new(Question), null, window => came.Add(window.Object.Name));
        Ask();
        Assert.Empty(came);
        screen.Game.Frames(2);
        Ask();
        Assert.Equal(["Question", "Question"], came);

        screen.Game.Log.Expect("Failed to load prefab 'no/such'");
        var failed = false;
        GameScreen.Manager.Spawn("no/such", null, null, onFailed: () => failed = true);
        screen.Game.Frames(2);
        Assert.True(failed);
    }

    [Fact]
    public void Higher_windows_lie_over_lower_ones()
    {
        using var screen = new GameScreen();
        var home = World.New("Home");
        home.Add<Rect>();
        foreach (var order in (int[])[50, 10, 60])
        {
            var plain = World.New($"{order}");
            plain.Add<Rect>();
            plain.Add<KVR_UIElement>().order = order;
            GameScreen.Manager.Spawn(plain, home);
            World.Destroy(plain);
        }
        Assert.Equal(["10", "50", "60"], home.Children.Select(child => child.Name));

        var (first, second) = (screen.Open(Question), screen.Open(Question));
        Assert.Equal((90, 91), (first.canvas!.Sorting, second.canvas!.Sorting));
        GameScreen.Manager.Destroy(first); // its number is free, but lies below the second one
        Assert.True(screen.Open(Question).canvas!.Sorting > second.canvas!.Sorting);
    }

    [Fact]
    public void Notices_go_by_themselves_and_never_pile_up()
    {
        using var screen = new GameScreen();
        var shown = 0;
        using var pause = World.Clock.Hold("test");
        for (var i = 0; i < 6; i++)
            GameScreen.Manager.SpawnDefaultTextbox($"Notice {i}", 1, onSpawned: _ => shown++);
        screen.Game.Frames(2);
        Assert.Equal(5, shown);
        Assert.True(screen.Game.Log.Has("Max TextBox limit reached"));

        screen.Game.Run(1.5f);
        Assert.Empty(GameScreen.Manager.GetspawnedUIsWithTag("TextBox"));
        GameScreen.Manager.SpawnDefaultTextbox("UI_Ok", 1);
        screen.Game.Frames(2);
        Assert.Equal(6, ++shown);
        Assert.Equal("OK", GameScreen.Manager.GetspawnedUIsWithTag("TextBox")[0].texts[0].Text);
    }

    [Fact]
    public void Notices_shown_together_stand_below_one_another()
    {
        using var screen = new GameScreen();
        const string Long = "One that is long enough for a second line of its box, and says more";
        foreach (var text in (string[])["Bread", Long, "Water", Long])
        {
            GameScreen.Manager.SpawnDefaultTextbox(text, 1);
            screen.Game.Run(0.2f);
        }
        var shown = GameScreen.Manager.GetspawnedUIsWithTag("TextBox");
        var places = shown.Select(one => one.Object.FindBelow("Plate")!.Get<Rect>()!.Bounds).ToList();
        Assert.Equal(["Bread", "Water", Long], shown.Select(one => one.texts[0].Text));
        Assert.True(places[0].Min.Y > places[1].Max.Y && places[0].Min.Y > places[2].Max.Y);
        Assert.True(places[1].Min.Y > places[2].Max.Y || places[2].Min.Y > places[1].Max.Y);
    }

    [Fact]
    public void A_kept_notice_is_shown_again_for_its_full_time()
    {
        using var screen = new GameScreen();
        (GameScreen.Manager.poolTextBoxes, GameScreen.Manager.expandPoolSize) = (true, true);
        var shown = new List<KVR_UIElement>();
        void Show(string text) => GameScreen.Manager.SpawnDefaultTextbox(text, 1, onSpawned: shown.Add);
        Show("First");
        screen.Game.Run(0.5f);
        shown[0].Close();
        screen.Game.Run(0.3f);
        Show("Second");
        screen.Game.Run(0.7f); // the first one's second has passed by now
        Assert.Same(shown[0], shown[1]);
        Assert.Equal((true, "Second"), (shown[1].Object.Active, shown[1].texts[0].Text));
        screen.Game.Run(0.7f);
        Assert.Equal((true, false), (shown[1].Alive(), shown[1].Object.Active));
    }

    [Fact]
    public void Notices_made_beforehand_are_shown_and_no_more()
    {
        using var game = new TestHost();
        var notice = Assets.Load<Template>("DefaultTextBox")!;
        var manager = World.New("Manager").Add<KVR_UIManager>();
        (manager.poolTextBoxes, manager.textBoxPoolSize, manager.textBoxPrefabs) = (true, 2, [notice]);
        _ = manager.InitializeAsync(default);
        var made = manager.GetspawnedUIsWithTag("TextBox");
        Assert.Equal(2, made.Count(box => !box.Object.Active));

        game.Log.Expect("Max TextBox limit reached");
        foreach (var text in (string[])["One", "Two", "Three"])
            manager.SpawnTextboxWithPrefab(new(notice.Root), new([text]), 1);
        Assert.Equal(["One", "Two"], made.Where(box => box.Object.Active).Select(box => box.texts[0].Text));
    }

    [Fact]
    public void A_button_slides_to_its_place_and_answers_the_pointer_with_its_size()
    {
        using var screen = new GameScreen();
        var home = World.New("Corner", GameScreen.Windows);
        home.SetActive(false);
        var rect = home.Add<Rect>();
        (rect.Anchor, rect.At, rect.Size) = (Anchor.TopRight, new(-40, -30), new(90, 90));
        home.Add<Box>().Catches = true;
        home.Add<KVR_UIButton>().SetTemplateByName("button01");
        var feel = home.Add<KVR_UIButtonAnimationExtensions>();
        (feel.onEnabledAnimationOptions.slide, feel.useHoverAnimation) = (true, true);
        feel.buttonHoverAnimationOptions.scaleType = ScaleType.DEFAULT;
        home.SetActive(true);
        screen.Game.Run(0.5f);
        Assert.Equal((new Vector2(-40, -30), new Vector2(200, 80)), (rect.At, rect.Size));

        var pointer = World.Current.System<InputSystem>();
        foreach (var (place, size) in ((Vector3, float)[])[(rect.Centre, 1.1f), (default, 1)])
        {
            pointer.Place(InputSystem.Mouse, place.AsVector2());
            screen.Game.Run(0.5f);
            Assert.Equal(size, home.LocalScale.X, 0.001f);
        }
    }

    /// <summary>A key is as good as a finger, and held up for as long.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_locked_button_still_does_what_its_first_tap_asked(bool byKey)
    {
        using var screen = new GameScreen();
        var home = World.New("Buy", GameScreen.Windows);
        home.Add<Rect>().Size = new(200, 80);
        home.Add<Box>().Catches = true;
        home.Add<KVR_UIButton>().useButtonClickDelay = true;
        var bought = 0;
        home.Add<Button>().OnClick.Add(() => bought++);
        home.Add<Hotkey>().Key = Key.B;
        screen.Game.Frames(1);
        using var pause = World.Clock.Hold("test");
        foreach (var (wait, expected) in ((float, int)[])[(0.2f, 1), (0.4f, 1), (0, 2)])
        {
            if (byKey)
                Press(screen.Game);
            else
                screen.Game.Tap("Buy");
            Assert.Equal(expected, bought);
            screen.Game.Run(wait);
        }

        static void Press(TestHost game)
        {
            var input = World.Current.System<InputSystem>();
            input.KeyDown(Key.B);
            game.Frames(1);
            input.KeyUp(Key.B);
            game.Frames(1);
        }
    }
}
