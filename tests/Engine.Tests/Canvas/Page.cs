namespace Duskline.Engine.Tests;

/// <summary>A screen of 1920 x 1080 units to build on.</summary>
sealed class Page : IDisposable
{
    public readonly TestHost Game = new();

    public Page() => Screen.SetPixels(1920, 1080);

    public Rect Add(
        string name,
        Rect? parent = null,
        Anchor anchor = Anchor.BottomLeft,
        float x = 0,
        float y = 0,
        float width = 100,
        float height = 100
    )
    {
        var rect = World.New(name, parent.OrNull()?.Object).Add<Rect>();
        rect.Anchor = anchor;
        rect.At = new(x, y);
        rect.Size = new(width, height);
        return rect;
    }

    public Button Button(string name, List<string> clicks, Rect? parent = null, float x = 0, float y = 0)
    {
        var button = Add(name, parent, x: x, y: y).Object.Add<Button>();
        button.OnClick.Add(() => clicks.Add(name));
        return button;
    }

    public static (float x, float y, float width, float height) Box(Rect rect)
    {
        var bounds = rect.Bounds;
        return (bounds.Min.X, bounds.Min.Y, bounds.Size.X, bounds.Size.Y);
    }

    public void Dispose()
    {
        Screen.SetPixels(1920, 1080);
        Game.Dispose();
    }
}
