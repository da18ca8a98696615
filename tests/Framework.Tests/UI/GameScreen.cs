using Duskline.Framework;

namespace Duskline.Tests.UI;

/// <summary>A game with nothing but its interface, as a scene places it.</summary>
sealed class GameScreen : IDisposable
{
    public GameScreen()
    {
        Game = new TestHost();
        Begin();
    }

    public TestHost Game { get; }
    public static KVR_UIManager Manager => KVR_UIManager.Instance!;

    public static SceneObject Windows => Manager.defaultPopupParent!;

    void Begin()
    {
        World.New("Haptics").Add<KVR_HapticManager>();
        Assets.Load<Template>("services/core")!.Instantiate();
        Assets.Load<Template>("services/ui")!.Instantiate();
        KVR_LocalizationManager.Instance = World.Find<KVR_LocalizationManager>();
        Game.Frames(2);
        Manager.Initialize();
    }

    /// <summary>The next day: what was stored is still there.</summary>
    public void Restart(MemoryStore? killed = null)
    {
        Game.Restart(killed);
        Begin();
    }

    public KVR_UIElement Open(string template, PopupContent content = default, Action? closed = null)
    {
        KVR_UIElement? window = null;
        Manager.SpawnPopupWithName(
            new(template),
            content,
            new(made => window = made.Get<KVR_UIElement>(), closed)
        );
        Game.Until(() => window.Alive(), 1);
        return window!;
    }

    public void Dispose() => Game.Dispose();
}
