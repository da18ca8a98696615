using Duskline.Engine;

namespace Duskline.Game.Tests;

public class ContentTests
{
    [Fact]
    public void Everything_loads()
    {
        using var game = new TestHost();
        var mistakes = Assets.Check();
        Assert.True(mistakes.Count == 0, string.Join('\n', mistakes));
    }
}
