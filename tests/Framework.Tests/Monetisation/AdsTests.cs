namespace Duskline.Framework.Tests;

public class AdsTests
{
    [Fact]
    public void Player_is_asked_before_his_first_video()
    {
        using var at = new AdBreak(rules: rules => rules.ShowPopB4FirstRV = true);
        at.Network.Load(true);
        var answers = at.Watch();
        at.Game.Run(0.5f);
        at.Game.Tap("No");
        Assert.Equal(["none"], answers);
        at.Game.Run(0.5f);

        answers = at.Watch();
        at.Game.Run(0.5f);
        at.Game.Tap("Play");
        Assert.Contains("video chest", at.Network.Asked);
        at.Network.Earned!("chest");
        Assert.Equal(["paid"], answers);
    }
}
