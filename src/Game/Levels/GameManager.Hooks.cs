namespace Duskline.Game;

/// <summary>Announced by the game, answered by nothing.</summary>
public sealed partial class GameManager
{
    public void CheckPointStart(Sprite? missionIcon) { }

    public void SendMessageTitle(string title, int from, int to) { }

    public void SendMessageScreenUI(string text, Sprite? icon, Color text1, Color text2) { }

    public void SendMessageScreenUI(string text, string second, Sprite? icon, Color text1, Color text2) { }

    public void LoseStealthStar() { }
}
